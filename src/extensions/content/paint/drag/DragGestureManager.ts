import { ListenerManager, type Subscribable } from '#/editor/gestures/ListenerManager';
import type { PointerMovePayload, PointerPayload } from '#/host/types';
import { type Box2, Camera, LifecycleInputs, NativeEventInputs, Vector2 } from '#/runtime';
import { DragHistory } from './DragHistory';
import { type DragConfig, type DragGesture, type DragState, DragStates } from './DragUtil';

/** Follows one single-pointer drag at a time and reports it to the gestures in whose entry domain it began. */
export class DragGestureManager {
  private readonly listeners: ListenerManager;
  /** Each gesture, in registration order, and whether it follows the current drag. */
  private readonly gestures = new Map<DragGesture, boolean>();
  private readonly history = new DragHistory();
  private readonly position = new Vector2();
  private readonly origin = new Vector2();
  private readonly previous = new Vector2();
  private readonly velocity = new Vector2();
  private readonly displacement = new Vector2();
  private readonly runningVelocity = new Vector2();
  private duration = 0;
  private camera = new Camera();
  private enabled = true;

  constructor(
    inputEmitter: Subscribable,
    private readonly historyCapacity = 200,
  ) {
    if (!Number.isInteger(historyCapacity) || historyCapacity <= 0) {
      throw new Error('runningVelocityPeriod must be an integer number that is greater than 0');
    }
    this.listeners = new ListenerManager(inputEmitter)
      .registerListener(LifecycleInputs.UPDATE, ({ deltaTime }) => {
        this.duration += deltaTime;
      })
      .registerListener(NativeEventInputs.POINTER_DOWN, this.onPress)
      .registerListener(NativeEventInputs.POINTER_MOVE, this.onMove)
      .registerListener(NativeEventInputs.POINTER_UP, this.onRelease);
    this.addInputHandlers();
  }

  addInputHandlers(): void {
    this.listeners.setEnabled(true);
  }

  /** Does not end a drag in progress. */
  removeInputHandlers(): void {
    this.listeners.setEnabled(false);
  }

  /** Disabling cancels a drag in progress. */
  setEnabled(enabled: boolean): void {
    this.enabled = enabled;
    if (!enabled) this.endDrags(true);
  }

  addGesture(gesture: DragGesture): void {
    this.validate(gesture.config);
    if (this.gestures.has(gesture)) throw new Error('Already added this gesture');
    this.gestures.set(gesture, false);
    this.history.limit = Math.max(this.history.limit, gesture.config.runningVelocityPeriod);
  }

  removeGesture(gesture: DragGesture): void {
    this.gestures.delete(gesture);
  }

  private validate({ runningVelocityPeriod: period, entryDomain, exitDomain }: DragConfig): void {
    if (period < 0 || period > this.historyCapacity) {
      throw new Error(
        `runningVelocityPeriod must in domain  [0, _maxPossibleHistory(${this.historyCapacity})]`,
      );
    }
    if (!Number.isInteger(period)) throw new Error('runningVelocityPeriod must be an integer number');
    validateDomain('enter', entryDomain);
    validateDomain('exit', exitDomain);
  }

  private readonly onPress = (pointer: PointerPayload): void => {
    if (!this.enabled) return;
    this.origin.copy(this.position.copy(pointer));
    this.camera = pointer.getCamera();
    this.duration = 0;
    this.history.clear();
    this.history.record(this.position);
    for (const gesture of this.gestures.keys()) {
      if (!gesture.enabled) continue;
      const follows = gesture.config.entryDomain.containsPoint(this.position);
      this.gestures.set(gesture, follows);
      if (follows) this.report(gesture, DragStates.Started);
    }
  };

  private readonly onMove = (pointer: PointerMovePayload): void => {
    if (!this.enabled) return;
    this.previous.copy(this.position);
    this.position.copy(pointer);
    this.velocity.copy(pointer.velocity);
    this.history.record(this.position);
    for (const [gesture, follows] of this.gestures) {
      if (follows && gesture.enabled) this.report(gesture, DragStates.Moved);
    }
  };

  private readonly onRelease = (pointer: PointerPayload): void => {
    if (!this.enabled) return;
    this.position.copy(pointer);
    this.endDrags(false);
  };

  private endDrags(isCanceled: boolean): void {
    this.velocity.subVectors(this.position, this.previous);
    for (const [gesture, follows] of this.gestures) {
      if (!follows) continue;
      this.gestures.set(gesture, false);
      if (!gesture.enabled) continue;
      const succeeded = !isCanceled && gesture.config.exitDomain.containsPoint(this.position);
      this.report(gesture, succeeded ? DragStates.Success : DragStates.Canceled);
      this.report(gesture, DragStates.Ended);
    }
  }

  private report({ callback, config }: DragGesture, state: DragState): void {
    const { duration, origin, position, velocity, camera } = this;
    callback({
      state,
      duration,
      origin,
      position,
      velocity,
      camera,
      displacement: this.displacement.subVectors(position, origin),
      runningVelocity: this.history.displacement(
        config.runningVelocityPeriod,
        position,
        this.runningVelocity,
      ),
    });
  }
}

function validateDomain(name: string, { min, max }: Box2): void {
  for (const axis of ['x', 'y'] as const) {
    if (min[axis] < -1) throw new Error(`screen domain ${name} min ${axis} must be >= -1`);
  }
  for (const axis of ['x', 'y'] as const) {
    if (max[axis] > 1) throw new Error(`screen domain ${name} max ${axis} must be <= 1`);
  }
}
