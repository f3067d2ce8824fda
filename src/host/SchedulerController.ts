import { type InputEmitter, LifecycleInputs, type Scene, Scheduler } from '#/runtime';

/** Schedules callbacks in scene time, which stops while the layer is paused. */
export class SchedulerController extends Scheduler {
  constructor(
    private readonly inputEmitter: InputEmitter,
    private readonly scene: Pick<Scene, 'time'>,
  ) {
    super(0);
    this._updateTime(scene.time());
    inputEmitter.on(LifecycleInputs.FIXED_UPDATE, this.syncTime);
  }

  unregisterInputHandlers(): void {
    this.inputEmitter.remove(LifecycleInputs.FIXED_UPDATE, this.syncTime);
    this._onUnregister();
  }

  private readonly syncTime = (): void => this._updateTime(this.scene.time());
}
