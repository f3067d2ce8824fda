import type { CaptureAR, MappingState } from '#/app/contexts/ARContext';
import { ChangeNotifier } from '#/core/ChangeNotifier';
import { messageOf } from '#/core/messageOf';
import { type SpaceCreationState, UNKNOWN_CAPTURE, type UploadSession } from '#/core/types/UploadSession';
import type { Files } from '#/platform/files/types';
import { geolocation } from '#/platform/geolocation';
import type { Store } from '#/platform/store/types';
import { uuid } from '#/platform/uuid';
import { ChannelLogger } from '#/runtime/logging/log';

const log = new ChannelLogger('Upload');

export const VIDEO = 'video.mp4';
export const SENSOR_STREAM = 'proto.prt';

export interface CaptureSessionInputs {
  fileSystem: Pick<Files, 'exists' | 'list' | 'makeFolder' | 'size' | 'remove'>;
  /** Ends in "/". */
  sessionDataDir: string;
  storage: Pick<Store, 'get' | 'set' | 'remove'>;
  beginVideoMapping(videoPath: string, sensorPath: string): Promise<void>;
  endVideoMapping: CaptureAR['endVideoMapping'];
}

function parseRecord(json: string | undefined): SpaceCreationState {
  try {
    const record: unknown = json && JSON.parse(json);
    if (record && typeof record === 'object') return record as SpaceCreationState;
  } catch (error) {
    log.warn('Failed to parse a stored capture record', error);
  }
  return UNKNOWN_CAPTURE;
}

/** Owns every capture that is on this device, from its first frame until its files are uploaded. */
export class CaptureSessionStore {
  private sessions: readonly UploadSession[] = [];
  /** The identifier of the running capture. */
  _currentMappingSessionUUID: string | null = null;
  /** The latest start of the native recording, and of the capture that it belongs to. Neither rejects. */
  private recorderStart: Promise<unknown> = Promise.resolve();
  private captureStart: Promise<unknown> = Promise.resolve();
  private mappedFrames: number | undefined;
  /** Serializes the writes to each record. */
  private readonly queues = new Map<string, Promise<unknown>>();
  private readonly notifier = new ChangeNotifier();

  constructor(private readonly inputs: CaptureSessionInputs) {}

  /** Returns the same array until a session changes. */
  readonly getSessions = (): readonly UploadSession[] => this.sessions;

  readonly subscribe = this.notifier.subscribe;

  /** Restores the captures of earlier runs from their folders. */
  async _initialize(): Promise<void> {
    const { fileSystem, sessionDataDir, storage } = this.inputs;
    const folder = sessionDataDir.replace(/\/$/, '');
    if (!(await fileSystem.exists(folder))) {
      await fileSystem.makeFolder(folder);
      return;
    }
    const found = await Promise.all(
      (await fileSystem.list(folder)).map(
        async (identifier): Promise<UploadSession> => ({
          identifier,
          state: 'NOT_UPLOADING',
          spaceCreationState: parseRecord(await storage.get(identifier)),
          error: null,
          progress: null,
        }),
      ),
    );
    // Sessions that were created meanwhile are newer in memory than on disk.
    const known = new Set(this.sessions.map(({ identifier }) => identifier));
    this.publish([...found.filter(({ identifier }) => !known.has(identifier)), ...this.sessions]);
  }

  readonly beginMapping = async (): Promise<string> => {
    const begun = this.begin();
    this.captureStart = begun.catch(() => {});
    return begun;
  };

  readonly endMapping = async (): Promise<void> => {
    // Otherwise a recording that is still starting would keep running.
    await this.recorderStart;
    await this.inputs.endVideoMapping();
    // A capture that was stopped at once may still wait for its position.
    await this.captureStart;
    const [running, ...others] = this.sessions.filter(({ state }) => state === 'IN_PROGRESS');
    if (running && !others.length) {
      const { identifier } = running;
      this.updateSpaceCreationState(identifier, await this.readFileSizes(identifier)).catch((error) =>
        log.error('Failed to store the file sizes of a capture', error),
      );
      this.change(identifier, { state: 'NOT_UPLOADING' });
    }
    this._currentMappingSessionUUID = null;
  };

  /** Stores the frame count of the running capture. */
  updateFrameCount(mapping: MappingState | null): void {
    const frames = mapping?.progress;
    const hasChanged = frames !== this.mappedFrames;
    this.mappedFrames = frames;
    const identifier = this._currentMappingSessionUUID;
    if (frames === undefined || !hasChanged || !identifier) return;
    this.updateSpaceCreationState(identifier, { numFrames: frames }).catch((error) =>
      log.error('Failed to store the frame count of a capture', error),
    );
  }

  readonly updateSpaceCreationState = async (
    identifier: string,
    fields: Partial<SpaceCreationState>,
  ): Promise<void> => {
    this.getSession(identifier);
    await this.enqueue(identifier, async () => {
      const spaceCreationState = { ...this.getSpaceCreationState(identifier), ...fields };
      await this.inputs.storage.set(identifier, JSON.stringify(spaceCreationState));
      this.change(identifier, { spaceCreationState });
    });
  };

  readonly getSpaceCreationState = (identifier: string): SpaceCreationState =>
    this.getSession(identifier).spaceCreationState;

  readonly deleteSession = (identifier: string): Promise<void> => this.delete(identifier, 'DELETED');

  /** Deletes the folder and the record of a capture, and leaves its session in the state `target`. */
  async delete(identifier: string, target: 'DELETED' | 'FINISHED'): Promise<void> {
    const { state } = this.getSession(identifier);
    if (state === target || state === 'DELETING') return;
    this.change(identifier, { state: 'DELETING' });
    await this.enqueue(identifier, async () => {
      const { fileSystem, sessionDataDir, storage } = this.inputs;
      try {
        await fileSystem.remove(sessionDataDir + identifier);
        await storage.remove(identifier);
        this.change(identifier, { state: target });
      } catch (error) {
        this.change(identifier, { state: 'DELETION_FAILED', error: messageOf(error) });
      }
    });
  }

  readonly resetSession = (identifier: string): void => {
    this.getSession(identifier);
    this.change(identifier, { state: 'NOT_UPLOADING', error: null, progress: null });
  };

  readonly findIdentifierForSessionID = (sessionID: string | null | undefined): string | null => {
    if (!sessionID) return null;
    const session = this.sessions.find((candidate) => candidate.spaceCreationState.sessionID === sessionID);
    return session?.identifier ?? null;
  };

  /** Merges fields into a session, in memory only. */
  change(identifier: string, fields: Partial<UploadSession>): void {
    this.publish(
      this.sessions.map((session) =>
        session.identifier === identifier ? { ...session, ...fields } : session,
      ),
    );
  }

  getSession(identifier: string): UploadSession {
    const session = this.sessions.find((candidate) => candidate.identifier === identifier);
    if (session) return session;
    throw new Error(`Couldn't find identifier ${identifier} in the state, something went wrong.`);
  }

  private async begin(): Promise<string> {
    const identifier = uuid.random();
    const recording = this.startRecorder(this.inputs.sessionDataDir + identifier);
    this.recorderStart = recording.catch(() => {});
    await recording;
    const position = await geolocation.getCurrentPosition().catch((error) => {
      log.error('Failed to retrieve gps localization', error);
      return {};
    });
    const spaceCreationState: SpaceCreationState = {
      sessionID: null,
      targetAnchor: null,
      name: null,
      poi: null,
      place: null,
      ...position,
      numFrames: 0,
      published: false,
      useVideoUpload: true,
      uploadAsDpb: true,
      videoSize: 0,
      protoSize: 0,
    };
    await this.inputs.storage.set(identifier, JSON.stringify(spaceCreationState));
    // `_initialize` may have listed the new folder already.
    const others = this.sessions.filter((session) => session.identifier !== identifier);
    const state = 'IN_PROGRESS';
    this.publish([...others, { identifier, state, spaceCreationState, error: null, progress: null }]);
    this._currentMappingSessionUUID = identifier;
    return identifier;
  }

  private async startRecorder(folder: string): Promise<void> {
    await this.inputs.fileSystem.makeFolder(folder);
    await this.inputs.beginVideoMapping(`${folder}/${VIDEO}`, `${folder}/${SENSOR_STREAM}`);
  }

  private async readFileSizes(identifier: string): Promise<Partial<SpaceCreationState>> {
    const { fileSystem, sessionDataDir } = this.inputs;
    const folder = sessionDataDir + identifier;
    try {
      const [videoSize, protoSize] = await Promise.all([
        fileSystem.size(`${folder}/${VIDEO}`),
        fileSystem.size(`${folder}/${SENSOR_STREAM}`),
      ]);
      return { videoSize, protoSize };
    } catch {
      return { videoSize: 0, protoSize: 0 };
    }
  }

  private enqueue(identifier: string, run: () => Promise<void>): Promise<void> {
    const task = (this.queues.get(identifier) ?? Promise.resolve()).then(run);
    this.queues.set(
      identifier,
      task.catch(() => {}),
    );
    return task;
  }

  private publish(sessions: readonly UploadSession[]): void {
    this.sessions = sessions;
    this.notifier.notify();
  }
}
