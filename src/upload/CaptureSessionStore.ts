import type { CaptureAR, MappingState } from '#/app/contexts/ARContext';
import { ChangeNotifier } from '#/core/ChangeNotifier';
import { messageOf } from '#/core/messageOf';
import { type SpaceCreationState, UNKNOWN_CAPTURE, type UploadSession } from '#/core/types/UploadSession';
import type { Files } from '#/platform/files/types';
import { geolocation } from '#/platform/geolocation';
import { locks } from '#/platform/locks';
import type { Store } from '#/platform/store/types';
import { uuid } from '#/platform/uuid';
import { ChannelLogger } from '#/runtime/logging/log';

const log = new ChannelLogger('Upload');

export const VIDEO = 'video.mp4';
export const SENSOR_STREAM = 'proto.prt';

const RETRY_MS = 2000;

export interface CaptureSessionInputs {
  fileSystem: Pick<Files, 'exists' | 'list' | 'makeFolder' | 'size' | 'remove' | 'persist'>;
  /** Ends in "/". */
  sessionDataDir: string;
  storage: Pick<Store, 'get' | 'set' | 'remove'>;
  /** Resolves to the ids that the signed-in user's captures may have. New ones get the first. */
  getUserIDs(): Promise<string[]>;
  beginVideoMapping(videoPath: string, sensorPath: string): Promise<void>;
  endVideoMapping: CaptureAR['endVideoMapping'];
}

/** Returns null if the record is missing or damaged. */
function parseRecord(json: string | undefined): SpaceCreationState | null {
  try {
    const record: unknown = json && JSON.parse(json);
    if (record && typeof record === 'object' && !Array.isArray(record)) return record as SpaceCreationState;
  } catch (error) {
    log.warn('Failed to parse a stored capture record', error);
  }
  return null;
}

/** Owns every capture that is on this device, from its first frame until its files are uploaded. */
export class CaptureSessionStore {
  private sessions: readonly UploadSession[] = [];
  /** The identifier of the running capture. */
  _currentMappingSessionUUID: string | null = null;
  /** The latest start of the native recording, and of the capture that it belongs to. Neither rejects. */
  private recorderStart: Promise<unknown> = Promise.resolve();
  private captureStart: Promise<unknown> = Promise.resolve();
  /** Releases the latest recording, which is locked until its files are complete. */
  private release = () => {};
  private mappedFrames: number | undefined;
  /** The captures whose records could not be read. Nothing is written to these before they have been read. */
  private readonly unread = new Set<string>();
  /** Serializes the writes to each record. */
  private readonly queues = new Map<string, Promise<unknown>>();
  private readonly notifier = new ChangeNotifier();

  constructor(private readonly inputs: CaptureSessionInputs) {}

  /** Returns the same array until a session changes. */
  readonly getSessions = (): readonly UploadSession[] => this.sessions;

  readonly subscribe = this.notifier.subscribe;

  /** Restores earlier captures, with retries until all are read. Returns a function that stops the retries. */
  restore(): () => void {
    let timer: ReturnType<typeof setTimeout> | undefined;
    let isStopped = false;
    const attempt = (delay: number) =>
      this._initialize().catch((error) => {
        log.error('Failed to restore earlier captures', error);
        if (!isStopped) timer = setTimeout(() => attempt(2 * delay), delay);
      });
    attempt(RETRY_MS);
    return () => {
      isStopped = true;
      clearTimeout(timer);
    };
  }

  /**
   * Restores the user's captures of earlier runs from their folders. Rejects if some could not be read; another call
   * reads the rest.
   */
  async _initialize(): Promise<void> {
    const { fileSystem, sessionDataDir } = this.inputs;
    const folder = sessionDataDir.replace(/\/$/, '');
    if (!(await fileSystem.exists(folder))) {
      await fileSystem.makeFolder(folder);
      return;
    }
    const retries = [...this.unread].map((identifier) =>
      this.enqueue(identifier, async () => void (await this.readRecord(identifier))),
    );
    await Promise.allSettled(retries);
    const found = await Promise.all(
      (await fileSystem.list(folder)).map((identifier) => this.find(identifier)),
    );
    // Sessions that were created meanwhile are newer in memory than on disk.
    const known = new Set(this.sessions.map(({ identifier }) => identifier));
    const sessions = [...found.flat().filter(({ identifier }) => !known.has(identifier)), ...this.sessions];
    const createdAt = ({ spaceCreationState }: UploadSession) => spaceCreationState.createdAt ?? 0;
    this.publish(sessions.sort((a, b) => createdAt(a) - createdAt(b)));
    if (this.unread.size) throw new Error(`${this.unread.size} capture records could not be read`);
  }

  readonly beginMapping = async (): Promise<string> => {
    const begun = this.begin();
    this.captureStart = begun.catch(() => {});
    return begun;
  };

  readonly endMapping = async (): Promise<void> => {
    this.inputs.fileSystem
      .persist()
      .catch((error) => log.warn('Failed to make the storage persistent', error));
    // Otherwise a recording that is still starting would keep running.
    await this.recorderStart;
    try {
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
    } finally {
      this.release();
    }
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
      // Another tab may have changed the record.
      const spaceCreationState = { ...(await this.readRecord(identifier)), ...fields };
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
        // The recorder would create the folder again. A finished upload still holds the lock.
        if (target === 'DELETED') await this.recorded(identifier);
        if (this.unread.has(identifier)) await this.readRecord(identifier);
        await fileSystem.remove(sessionDataDir + identifier);
        await storage.remove(identifier);
        this.change(identifier, { state: target });
      } catch (error) {
        this.change(identifier, { state: 'DELETION_FAILED', error: messageOf(error) });
      }
    });
  }

  /** Unlists a capture, and leaves its files alone. */
  forget(identifier: string): void {
    this.publish(this.sessions.filter((session) => session.identifier !== identifier));
  }

  /** Deletes the captures of the signed-in user, and keeps those that may be another user's. */
  readonly deleteOwnSessions = async (): Promise<void> => {
    const own = this.sessions.filter(({ spaceCreationState }) => spaceCreationState.userID);
    await Promise.all(own.map(({ identifier }) => this.deleteSession(identifier)));
  };

  /** Whether anything was recorded. Without a video there is nothing to upload. */
  readonly hasVideo = async (identifier: string): Promise<boolean> => {
    const { fileSystem, sessionDataDir } = this.inputs;
    const path = `${sessionDataDir}${identifier}/${VIDEO}`;
    return (await fileSystem.exists(path)) && (await fileSystem.size(path)) > 0;
  };

  /** Resolves when the files of a capture are complete. */
  async recorded(identifier: string): Promise<void> {
    const release = await locks.acquire(identifier);
    release();
  }

  readonly resetSession = (identifier: string): void => {
    this.getSession(identifier);
    const fields = { error: null, refusal: undefined, progress: null };
    this.change(identifier, { state: 'NOT_UPLOADING', ...fields });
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

  /** Returns nothing for a capture that is known already, holds no video, or is another user's. */
  private async find(identifier: string): Promise<UploadSession[]> {
    if (this.sessions.some((session) => session.identifier === identifier)) return [];
    if (await locks.isHeld(identifier)) {
      // Another tab is recording it, or a screen that has just closed.
      this.recorded(identifier)
        .then(() => this._initialize())
        .catch((error) => log.error('Failed to restore a capture that has ended', error));
      return [];
    }
    let spaceCreationState = UNKNOWN_CAPTURE;
    try {
      if (!(await this.hasVideo(identifier))) return [];
      spaceCreationState = parseRecord(await this.inputs.storage.get(identifier)) ?? UNKNOWN_CAPTURE;
      if (!(await this.isOwn(spaceCreationState))) return [];
    } catch (error) {
      log.warn('Failed to read a stored capture record', error);
      this.unread.add(identifier);
    }
    return [{ identifier, state: 'NOT_UPLOADING', spaceCreationState, error: null, progress: null }];
  }

  private async isOwn({ userID }: SpaceCreationState): Promise<boolean> {
    return userID === undefined || (await this.inputs.getUserIDs()).includes(userID);
  }

  /** Returns the stored record, or else the one in memory. Rejects if it cannot be read, or is another user's. */
  private async readRecord(identifier: string): Promise<SpaceCreationState> {
    const record = parseRecord(await this.inputs.storage.get(identifier));
    const spaceCreationState = record ?? this.getSpaceCreationState(identifier);
    if (this.unread.has(identifier)) {
      const isOwn = await this.isOwn(spaceCreationState);
      this.unread.delete(identifier);
      if (isOwn) this.change(identifier, { spaceCreationState });
      else this.forget(identifier);
      this.getSession(identifier);
    }
    return spaceCreationState;
  }

  private async begin(): Promise<string> {
    const identifier = uuid.random();
    const recording = this.startRecorder(identifier);
    this.recorderStart = recording.catch(() => {});
    const created = await recording;
    const position = await geolocation.getCurrentPosition().catch((error) => {
      log.error('Failed to retrieve gps localization', error);
      return {};
    });
    const spaceCreationState = { ...created, ...position };
    await this.inputs.storage.set(identifier, JSON.stringify(spaceCreationState));
    const state = 'IN_PROGRESS';
    this.publish([...this.sessions, { identifier, state, spaceCreationState, error: null, progress: null }]);
    this._currentMappingSessionUUID = identifier;
    return identifier;
  }

  private async startRecorder(identifier: string): Promise<SpaceCreationState> {
    const { fileSystem, sessionDataDir, storage, getUserIDs, beginVideoMapping } = this.inputs;
    const folder = sessionDataDir + identifier;
    const [userID] = await getUserIDs();
    const spaceCreationState: SpaceCreationState = {
      userID,
      createdAt: Date.now(),
      sessionID: null,
      targetAnchor: null,
      name: null,
      poi: null,
      place: null,
      numFrames: 0,
      published: false,
      useVideoUpload: true,
      uploadAsDpb: true,
      videoSize: 0,
      protoSize: 0,
    };
    const release = await locks.acquire(identifier);
    try {
      await fileSystem.makeFolder(folder);
      // Stored first, so that a capture has an owner even if the app is killed while recording.
      await storage.set(identifier, JSON.stringify(spaceCreationState));
      await beginVideoMapping(`${folder}/${VIDEO}`, `${folder}/${SENSOR_STREAM}`);
    } catch (error) {
      release();
      throw error;
    }
    this.release = release;
    return spaceCreationState;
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
