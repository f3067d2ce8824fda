import { log } from '../logging/log';
import type { Scene } from '../scene/Scene';
import type { LayerSettings } from '../space/layerSettings';
import type { CheckpointResult } from './Synchronizer';

/** Decides when a scene is saved. Only one save runs at a time, so an older scene never replaces a newer one. */
export class Checkpoints {
  isEnabled = true;
  /**
   * Saving is allowed only after the scene has loaded; otherwise an incomplete scene would overwrite the stored one.
   */
  isSceneFetched = false;

  /**
   * When the last save ended, or when there was last nothing to save. Of two editors that save at the same time one has
   * to save again, so from then on they take turns.
   */
  private lastCheckpointMs = Date.now();
  /** The revision of the scene that the last save contains. */
  private savedRevision = 0;
  /** The number of saves that have failed since the last successful one. */
  private failures = 0;
  private running: Promise<CheckpointResult> | null = null;
  private followUp: Promise<CheckpointResult> | null = null;

  constructor(
    private readonly scene: Scene,
    private readonly settings: LayerSettings,
    /** Minimum time between unforced saves. -1 disables saving. */
    public throttleMs: number,
    /** Resolves to the revision that it has saved. */
    private readonly save: () => Promise<number>,
  ) {}

  /** Call after every frame. */
  async maybeCheckpoint(force: boolean): Promise<CheckpointResult> {
    if (!this.isSceneFetched || !this.isEnabled || !this.settings.canEdit || this.throttleMs === -1) {
      return 'skipped';
    }
    if (this.running) return force ? this.afterRunning(this.running) : 'skipped';
    const now = Date.now();
    const elapsed = now - this.lastCheckpointMs;
    // After a failed save, the next change need not wait. If that fails too, the store is probably down.
    const mayRetry = this.failures === 1 && this.isDirty();
    // Negative after the clock has been set back.
    if (!force && !mayRetry && elapsed >= 0 && elapsed < this.throttleMs) return 'skipped';
    if (this.isDirty() || this.failures > 0) return this.start();
    this.lastCheckpointMs = now;
    return 'skipped';
  }

  /** Forced calls during a save wait for it, and share one follow-up save if more has changed by then. */
  private afterRunning(running: Promise<CheckpointResult>): Promise<CheckpointResult> {
    this.followUp ??= running.then((result) => {
      this.followUp = null;
      return this.isDirty() ? this.start() : result;
    });
    return this.followUp;
  }

  private isDirty(): boolean {
    return this.scene._persistentRevision !== this.savedRevision;
  }

  private start(): Promise<CheckpointResult> {
    this.running = this.write().finally(() => {
      this.running = null;
      this.lastCheckpointMs = Date.now();
    });
    return this.running;
  }

  private async write(): Promise<CheckpointResult> {
    try {
      const saving = this.save();
      this.savedRevision = this.scene._persistentRevision;
      this.savedRevision = await saving;
      this.failures = 0;
      log.debug('Checkpoint saved');
      return 'saved';
    } catch (error) {
      log.error('Error writing checkpoint', error);
      this.failures++;
      return 'failed';
    }
  }
}
