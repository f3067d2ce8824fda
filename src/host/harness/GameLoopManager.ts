import { Emitter } from '#/platform/events/Emitter';
import { log, type ViewInterface, type ViewUpdateInfo } from '#/runtime';
import { pwaitFor } from '#/runtime/http/promises';
import { catchAllFirewall } from './catchAllFirewall';
import type { LayerClientHarness } from './LayerClientHarness';

export const GameLoopEvents = {
  /** Listeners receive the frame time in milliseconds and the frame count. */
  LOOP: 'LOOP',
  ERROR: 'ERROR',
} as const;
type GameLoopEvent = keyof typeof GameLoopEvents;

type Listener = (frameTimeMs: number, numSteps: number) => void;

type Harness = Pick<
  LayerClientHarness,
  'step' | 'pauseEmitter' | 'resumeEmitter' | 'getViewUpdateInfo' | 'isActive'
>;
type View = Pick<ViewInterface, 'requestAnimationFrame' | 'cancelAnimationFrame' | 'updateView'>;

/** In milliseconds. */
const SCENE_TIMEOUT = 5000;
const POLL_INTERVAL = 200;

/** Steps the mounted layer and sends its changes to the view, once per frame. */
export class GameLoopManager {
  /** Frames that ran. */
  numSteps = 0;
  /** Frames dropped because the view was still busy. */
  numDroppedFrames = 0;

  private isRunning = false;
  private isViewUpdatePending = false;
  private frameHandle = -1;
  private initialTimestamp = 0;
  private previousTimestamp = 0;
  private frameTime = 0;
  private readonly emitter = new Emitter<Record<GameLoopEvent, Parameters<Listener>>>();
  /** The object passed to the view; reused in every frame. */
  private readonly viewUpdate: ViewUpdateInfo = { name: '' };

  /** A fixed frame time in milliseconds replaces the clock. */
  constructor(
    private readonly harness: Harness,
    public _view: View,
    private readonly fixedFrameTime = -1,
  ) {}

  async start(waitForScene = false): Promise<void> {
    this.isRunning = true;
    this.frameHandle = -1;
    if (waitForScene) await this.waitForScene();
    this.initialTimestamp = Date.now();
    this.previousTimestamp = this.initialTimestamp;
    this.onAnimationFrame();
  }

  /** Resolves when the pending view update has finished. */
  async stop(): Promise<void> {
    this.isRunning = false;
    if (this.frameHandle !== -1) this._view.cancelAnimationFrame(this.frameHandle);
    this.frameHandle = -1;
    await pwaitFor(() => !this.isViewUpdatePending, POLL_INTERVAL);
  }

  on(event: GameLoopEvent, listener: Listener): void {
    this.emitter.on(event, listener);
  }

  remove(event: GameLoopEvent, listener: Listener): void {
    this.emitter.off(event, listener);
  }

  /** In milliseconds, since the start. */
  elapsedTime(): number {
    return this.isRunning ? this.previousTimestamp - this.initialTimestamp : 0;
  }

  private async waitForScene(): Promise<void> {
    const start = Date.now();
    const hasTimedOut = () => Date.now() - start > SCENE_TIMEOUT;
    const hasScene = () => Boolean(this.harness.getViewUpdateInfo().scene);
    await pwaitFor(() => hasScene() || hasTimedOut(), POLL_INTERVAL);
    if (!hasScene()) log.warn('Timed out waiting for scene initialization!');
  }

  private readonly onAnimationFrame = (): void => {
    if (!this.isRunning) return;
    // Requested first, so that an error does not stop the loop.
    this.frameHandle = this._view.requestAnimationFrame(this.onAnimationFrame);
    this.runFrame();
  };

  private async runFrame(): Promise<void> {
    if (this.isViewUpdatePending) {
      this.numDroppedFrames++;
      return;
    }
    this.numSteps++;
    const end = this.fixedFrameTime > 0 ? this.previousTimestamp + this.fixedFrameTime : Date.now();
    // The clock may have been set back.
    this.frameTime = Math.max(0, end - this.previousTimestamp);
    this.previousTimestamp = end;
    catchAllFirewall(this.stepHarness, 'Error in game tick!');

    // Queue inputs while the view is busy, so that they reach the layer between frames.
    this.harness.pauseEmitter();
    this.isViewUpdatePending = true;
    try {
      await catchAllFirewall(this.updateView, 'Error in renderer update!');
    } finally {
      this.isViewUpdatePending = false;
      this.harness.resumeEmitter();
    }
  }

  private readonly stepHarness = (): void => {
    this.emitter.emit(GameLoopEvents.LOOP, this.frameTime, this.numSteps);
    this.harness.step();
  };

  private readonly updateView = async (): Promise<void> => {
    const { name, assetLib, scene } = this.harness.getViewUpdateInfo();
    const isActive = this.harness.isActive();
    const { viewUpdate } = this;
    viewUpdate.name = name;
    viewUpdate.assetLib = isActive ? assetLib : null;
    viewUpdate.scene = isActive ? scene : null;
    let update: Promise<unknown>;
    try {
      update = this._view.updateView(this.frameTime, viewUpdate);
    } finally {
      // Also after a failure, so that an unsendable change is not retried in every frame.
      viewUpdate.assetLib?.clean();
      viewUpdate.scene?.clean();
    }
    await update;
  };
}
