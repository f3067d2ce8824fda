import { type InputEmitter, LifecycleInputs, type Scene, Scheduler } from '#/runtime';

/** Schedules callbacks in scene time, which stops while the layer is paused. */
export class SchedulerController extends Scheduler {
  constructor(
    private readonly inputEmitter: InputEmitter,
    private readonly scene: Pick<Scene, 'time'>,
  ) {
    super(0);
    this._updateTime(scene.time());
    inputEmitter.on(LifecycleInputs.FIXED_UPDATE, this.follow);
  }

  unregisterInputHandlers(): void {
    this.inputEmitter.remove(LifecycleInputs.FIXED_UPDATE, this.follow);
    this._onUnregister();
  }

  private readonly follow = (): void => this._updateTime(this.scene.time());
}
