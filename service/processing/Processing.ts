import { randomBytes } from 'node:crypto';
import { findMap } from '../maps/maps';
import { places } from '../places';
import type { PlaceInfo } from '../places/types';
import { notify, notifyPublished } from '../store/notify';
import type { SpaceRow } from '../store/rows';
import type { Store } from '../store/Store';
import type { Capture, Captures } from './Captures';
import { TimedOut, UnusableCapture } from './makeStream';

export interface Switches {
  /** Makes captures fail, to test the failure UI. */
  failCaptures: boolean;
  /** Pauses the processing of captures, remixes and trailers. */
  holdProcessing: boolean;
  /** Makes each file of a capture take several seconds. */
  slowUploads: boolean;
  failUploads: boolean;
}

const NEW_CODES = 5;
const MAX_PAUSE_MS = 10 * 60_000;
const MAX_TIMEOUTS = 3;
/** The app cannot reopen or delete a remix that was left unsaved, so it becomes a draft after this time. */
const REMIX_WAIT_MS = 10 * 60_000;

/**
 * Background jobs: advances spaces from upload to completion, and grants invitation codes. Pending work is
 * derived from the database alone, so it resumes after a restart.
 */
export class Processing {
  private readonly timers = new Map<string, NodeJS.Timeout>();
  private readonly running = new Set<Promise<void>>();
  /** Consecutive failures, by task. Each doubles the pause before the next attempt. */
  private readonly failures = new Map<string, number>();
  /** By upload session. */
  private readonly timeouts = new Map<string, number>();
  /** Upload sessions whose files may be complete. At the start, these are all that are pending. */
  private readonly uploads: Set<string>;
  private isScheduled = false;
  private readonly closing = new AbortController();

  constructor(
    private readonly store: Store,
    private readonly captures: Captures,
    private readonly switches: Switches,
    /** Duration of each step, in milliseconds. */
    private readonly stepTime: number,
    private readonly log: (line: string) => void,
  ) {
    const pending = store.all<{ sessionID: string }>(
      "SELECT sessionID FROM spaces WHERE state = 'PENDING_UPLOAD' AND sessionID IS NOT NULL AND deletedAt IS NULL",
    );
    this.uploads = new Set(pending.map(({ sessionID }) => sessionID));
  }

  /**
   * Checks for pending work after the caller's transaction has committed, and whether the files of an upload session are
   * complete.
   */
  scheduleWork(uploadSession?: string): void {
    if (uploadSession) this.uploads.add(uploadSession);
    if (this.isScheduled) return;
    this.isScheduled = true;
    setImmediate(async () => {
      this.isScheduled = false;
      if (this.closing.signal.aborted) return;
      await this.attempt('pending work', () => this.startPendingWork());
      if (this.failures.has('pending work'))
        this.scheduleStep('retry', () => {}, this.pauseBefore('pending work'));
    });
  }

  /** Ends a remix's wait for its first edit. */
  startRemix({ id, remixParentID, sessionID }: SpaceRow): void {
    // The parent's trailer stands in for a rendered one. Copied any earlier, it would lock the editor.
    const parent = this.store.get<SpaceRow>('SELECT * FROM spaces WHERE id = :id', { id: remixParentID });
    // The parent is gone with its creator's account, but the video of their shared capture is kept.
    const inherit = (video: string | null | undefined) => (parent ? video : sessionID);
    this.store.update('spaces', id, {
      state: 'PROCESSING',
      trailerAssetID: inherit(parent?.trailerAssetID),
      trailerPlaybackID: inherit(parent?.trailerPlaybackID),
      watermarkTrailerAssetID: inherit(parent?.watermarkTrailerAssetID),
      watermarkTrailerPlaybackID: inherit(parent?.watermarkTrailerPlaybackID),
    });
  }

  /** Resolves when running steps have stopped. Long ones are aborted and rerun at the next start. */
  async close(): Promise<void> {
    this.closing.abort();
    for (const timer of this.timers.values()) clearTimeout(timer);
    await Promise.all(this.running);
  }

  private startPendingWork(): void {
    for (const sessionID of this.uploads) {
      if (this.captures.isComplete(sessionID)) {
        this.store.run(
          `UPDATE spaces SET state = 'PROCESSING', updatedAt = :now
           WHERE sessionID = :sessionID AND state = 'PENDING_UPLOAD' AND deletedAt IS NULL`,
          { sessionID, now: this.store.time() },
        );
      }
      this.uploads.delete(sessionID);
    }
    const waiting = this.store.all<SpaceRow>(
      `SELECT * FROM spaces WHERE deletedAt IS NULL AND (state != 'SPACE_COMPLETE' OR NOT trailerReady)
       AND (state IN ('PROCESSING', 'REMIX_PENDING')
        OR (state = 'SPACE_COMPLETE' AND trailerPlaybackID IS NOT NULL AND NOT trailerReady))`,
    );
    for (const space of waiting) {
      const remixWait = Date.parse(space.createdAt) + REMIX_WAIT_MS - this.store.now();
      if (space.state === 'REMIX_PENDING' && remixWait > 0) {
        // Only wakes the scheduler. Its own key leaves room for the step that a save starts.
        this.scheduleStep(`wait for ${space.id}`, () => {}, remixWait);
      } else this.scheduleStep(space.id, () => this.advance(space.id));
    }
    for (const { id } of this.store.all<{ id: string }>('SELECT id FROM users WHERE codesRequested')) {
      this.scheduleStep(id, () => this.grantCodes(id));
    }
  }

  private scheduleStep(id: string, step: () => void | Promise<void>, delay = this.pauseBefore(id)): void {
    if (this.timers.has(id)) return;
    const run = async () => {
      await this.attempt(id, step);
      this.timers.delete(id);
      this.scheduleWork();
    };
    const timer = setTimeout(() => {
      const running = run().finally(() => this.running.delete(running));
      this.running.add(running);
    }, delay);
    this.timers.set(id, timer);
  }

  /** Background work has no caller to throw to, so failures are logged. It is still pending, and tried again. */
  private async attempt(task: string, work: () => void | Promise<void>): Promise<void> {
    try {
      await work();
      this.failures.delete(task);
    } catch (error) {
      if (this.closing.signal.aborted) return;
      this.failures.set(task, (this.failures.get(task) ?? 0) + 1);
      this.log(`Processing ${task} failed: ${error instanceof Error ? error.stack : error}`);
    }
  }

  private pauseBefore(task: string): number {
    return Math.min(this.stepTime * 2 ** (this.failures.get(task) ?? 0), MAX_PAUSE_MS);
  }

  private async advance(id: string): Promise<void> {
    // The step is scheduled again, so processing resumes when the switch is turned off.
    if (this.switches.holdProcessing) return;
    const space = this.store.get<SpaceRow>('SELECT * FROM spaces WHERE id = :id AND deletedAt IS NULL', {
      id,
    });
    if (!space) return;
    if (space.state === 'SPACE_COMPLETE') this.finishTrailer(space);
    else if (space.remixParentID) this.finishRemix(space);
    else await this.finishCapture(space);
  }

  private async finishCapture({ id, sessionID, creatorID }: SpaceRow): Promise<void> {
    const { store } = this;
    const capture = await this.readCapture(sessionID ?? '');
    if (this.closing.signal.aborted) return;
    const space = store.get<SpaceRow>('SELECT * FROM spaces WHERE id = :id', { id });
    // The account or the space may have been deleted in the meantime.
    if (!space) this.captures.remove(sessionID ?? '');
    if (!space || space.deletedAt) return;
    store.transaction(() => {
      if (!capture) {
        store.update('spaces', id, { deletedAt: store.time() });
        notify(store, { to: creatorID, topic: 'SPACE_FAILED', itemType: 'Space', itemID: id });
        return;
      }
      const place = this.placeOf(sessionID, capture);
      store.update('spaces', id, {
        state: 'SPACE_COMPLETE',
        mapID: place?.mapID,
        anchorID: place?.anchors[0]?.id,
        trailerAssetID: sessionID,
        trailerPlaybackID: sessionID,
        watermarkTrailerAssetID: sessionID,
        watermarkTrailerPlaybackID: sessionID,
        updatedAt: store.time(),
      });
      notify(store, { to: creatorID, topic: 'SPACE_READY', itemType: 'Space', itemID: id });
      notifyPublished(store, { ...space, state: 'SPACE_COMPLETE' });
    });
  }

  /** The place that the capture extends or names; otherwise the next one, round-robin. */
  private placeOf(sessionID: string | null, { place }: Capture): PlaceInfo | undefined {
    const extended = this.store.get<{ mapID: string }>(
      `SELECT mapID FROM spaces JOIN extensions e ON e.sessionID = :sessionID
       WHERE mapID IS NOT NULL AND e.targetAnchor IN (anchorID, spaces.sessionID)`,
      { sessionID },
    );
    const count = this.store.get<{ count: number }>('SELECT count(*) AS count FROM spaces')?.count ?? 0;
    return (
      findMap(extended?.mapID ?? null) ??
      places.find(({ name }) => name === place) ??
      places[count % places.length]
    );
  }

  /**
   * Returns undefined if the capture can never be used. Other errors, such as a full disk, are thrown: the phone has
   * deleted its copy, so the space has to wait.
   */
  private async readCapture(session: string): Promise<Capture | undefined> {
    if (this.switches.failCaptures) return undefined;
    try {
      const capture = await this.captures.read(session, this.closing.signal);
      this.timeouts.delete(session);
      return capture;
    } catch (error) {
      const timeouts = (this.timeouts.get(session) ?? 0) + Number(error instanceof TimedOut);
      this.timeouts.set(session, timeouts);
      if (!(error instanceof UnusableCapture) && timeouts < MAX_TIMEOUTS) throw error;
      this.timeouts.delete(session);
      this.log(`The capture ${session} cannot be used: ${String(error)}`);
      return undefined;
    }
  }

  private finishRemix(space: SpaceRow): void {
    this.store.transaction(() => {
      // In one step, so that an editor that is still open is never locked.
      if (space.state === 'REMIX_PENDING') this.startRemix(space);
      this.store.update('spaces', space.id, { state: 'SPACE_COMPLETE', updatedAt: this.store.time() });
      this.finishTrailer(space);
      notifyPublished(this.store, { ...space, state: 'SPACE_COMPLETE' });
    });
  }

  private finishTrailer({ id, creatorID }: SpaceRow): void {
    const { store } = this;
    store.transaction(() => {
      store.update('spaces', id, { trailerReady: 1, watermarkTrailerReady: 1 });
      notify(store, { to: creatorID, topic: 'SPACE_TRAILER_READY', itemType: 'Space', itemID: id });
    });
  }

  private grantCodes(userID: string): void {
    const { store } = this;
    store.transaction(() => {
      addRegistrationCodes(store, userID, NEW_CODES);
      store.update('users', userID, { codesRequested: 0 });
      notify(store, { to: userID, topic: 'MORE_CODES_REQUEST_ACCEPTED', itemType: null, itemID: null });
    });
  }
}

export function addRegistrationCodes(store: Store, ownerID: string, count: number): void {
  for (let i = 0; i < count; i++) {
    store.insert('registrationCodes', {
      id: randomBytes(4).toString('hex').toUpperCase(),
      ownerID,
      cohortName: 'REFERRAL_CODE',
      createdAt: store.time(),
    });
  }
}
