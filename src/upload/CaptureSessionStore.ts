import type { CaptureAR, MappingState } from '#/app/contexts/ARContext';
import { type SpaceCreationState, UNKNOWN_CAPTURE, type UploadSession } from '#/core/types/UploadSession';
import type { Files } from '#/platform/files/types';
import { geolocation } from '#/platform/geolocation';
import type { Store } from '#/platform/store/types';
import { uuid } from '#/platform/uuid';
import { ChannelLogger } from '#/runtime/logging/log';
import { textOf } from './textOf';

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

function parseRecord(text: string | undefined): SpaceCreationState {
  try {
    const record: unknown = text && JSON.parse(text);
    if (record && typeof record === 'object') return record as SpaceCreationState;
  } catch (error) {
    log.warn('The record of a capture cannot be read', error);
  }
  return UNKNOWN_CAPTURE;
}

/** Owns every capture that is on this device, from its first frame until its files are uploaded. */
export class CaptureSessionStore {
  private sessions: readonly UploadSession[] = [];
  /** The capture that runs. */
  _currentMappingSessionUUID: string | null = null;
  /** The latest start of a recording, and the capture's that began with it. */
  private recording: Promise<unknown> = Promise.resolve();
  private beginning: Promise<unknown> = Promise.resolve();
  private mappedFrames: number | undefined;
  /** What is done to a record waits for what was asked for before it. */
  private readonly turns = new Map<string, Promise<unknown>>();
  private readonly listeners = new Set<() => void>();

  constructor(private readonly inputs: CaptureSessionInputs) {}

  /** The same list until something changes. */
  readonly getSessions = (): readonly UploadSession[] => this.sessions;

  readonly onChange = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  };

  /** Finds the captures of earlier runs. */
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
    // Whatever has begun or changed meanwhile is known better here than on the disk.
    const known = new Set(this.sessions.map(({ identifier }) => identifier));
    this.publish([...found.filter(({ identifier }) => !known.has(identifier)), ...this.sessions]);
  }

  readonly beginMapping = async (): Promise<string> => {
    const begun = this.begin();
    this.beginning = begun.catch(() => {});
    return begun;
  };

  readonly endMapping = async (): Promise<void> => {
    // A recording that is about to start would otherwise outlive its end.
    await this.recording;
    await this.inputs.endVideoMapping();
    // A capture that was stopped at once may still wait for its position.
    await this.beginning;
    const [running, ...others] = this.sessions.filter(({ state }) => state === 'IN_PROGRESS');
    if (running && !others.length) {
      const { identifier } = running;
      this.updateSpaceCreationState(identifier, await this.measure(identifier)).catch((error) =>
        log.error('Could not note how long a capture is', error),
      );
      this.change(identifier, { state: 'NOT_UPLOADING' });
    }
    this._currentMappingSessionUUID = null;
  };

  /** Counts the frames of the capture that runs. */
  noteMapping(mapping: MappingState | null): void {
    const frames = mapping?.progress;
    const hasChanged = frames !== this.mappedFrames;
    this.mappedFrames = frames;
    const identifier = this._currentMappingSessionUUID;
    if (frames === undefined || !hasChanged || !identifier) return;
    this.updateSpaceCreationState(identifier, { numFrames: frames }).catch((error) =>
      log.error('Could not note the frames of a capture', error),
    );
  }

  readonly updateSpaceCreationState = async (
    identifier: string,
    fields: Partial<SpaceCreationState>,
  ): Promise<void> => {
    this.find(identifier);
    await this.inTurn(identifier, async () => {
      const spaceCreationState = { ...this.getSpaceCreationState(identifier), ...fields };
      await this.inputs.storage.set(identifier, JSON.stringify(spaceCreationState));
      this.change(identifier, { spaceCreationState });
    });
  };

  readonly getSpaceCreationState = (identifier: string): SpaceCreationState =>
    this.find(identifier).spaceCreationState;

  readonly deleteSession = (identifier: string): Promise<void> => this.delete(identifier, 'DELETED');

  /** Deletes folder and record of a capture, which then is in the state that is given. */
  async delete(identifier: string, target: 'DELETED' | 'FINISHED'): Promise<void> {
    const { state } = this.find(identifier);
    if (state === target || state === 'DELETING') return;
    this.change(identifier, { state: 'DELETING' });
    await this.inTurn(identifier, async () => {
      const { fileSystem, sessionDataDir, storage } = this.inputs;
      try {
        await fileSystem.remove(sessionDataDir + identifier);
        await storage.remove(identifier);
        this.change(identifier, { state: target });
      } catch (error) {
        this.change(identifier, { state: 'DELETION_FAILED', error: textOf(error) });
      }
    });
  }

  readonly resetSession = (identifier: string): void => {
    this.find(identifier);
    this.change(identifier, { state: 'NOT_UPLOADING', error: null, progress: null });
  };

  readonly findIdentifierForSessionID = (sessionID: string | null | undefined): string | null => {
    if (!sessionID) return null;
    const session = this.sessions.find((each) => each.spaceCreationState.sessionID === sessionID);
    return session?.identifier ?? null;
  };

  /** Lays fields over an entry, in memory only. */
  change(identifier: string, fields: Partial<UploadSession>): void {
    this.publish(
      this.sessions.map((session) =>
        session.identifier === identifier ? { ...session, ...fields } : session,
      ),
    );
  }

  private find(identifier: string): UploadSession {
    const session = this.sessions.find((each) => each.identifier === identifier);
    if (session) return session;
    throw new Error(`Couldn't find identifier ${identifier} in the state, something went wrong.`);
  }

  private async begin(): Promise<string> {
    const identifier = uuid.random();
    const recording = this.record(this.inputs.sessionDataDir + identifier);
    this.recording = recording.catch(() => {});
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
    // The search for earlier captures may have come upon the new folder.
    const others = this.sessions.filter((session) => session.identifier !== identifier);
    const state = 'IN_PROGRESS';
    this.publish([...others, { identifier, state, spaceCreationState, error: null, progress: null }]);
    this._currentMappingSessionUUID = identifier;
    return identifier;
  }

  private async record(folder: string): Promise<void> {
    await this.inputs.fileSystem.makeFolder(folder);
    await this.inputs.beginVideoMapping(`${folder}/${VIDEO}`, `${folder}/${SENSOR_STREAM}`);
  }

  private async measure(identifier: string): Promise<Partial<SpaceCreationState>> {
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

  private inTurn(identifier: string, run: () => Promise<void>): Promise<void> {
    const turn = (this.turns.get(identifier) ?? Promise.resolve()).then(run);
    this.turns.set(
      identifier,
      turn.catch(() => {}),
    );
    return turn;
  }

  private publish(sessions: readonly UploadSession[]): void {
    this.sessions = sessions;
    for (const listener of this.listeners) listener();
  }
}
