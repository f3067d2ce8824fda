import type { ExtensionInputEmitter } from '#/editor/contract/ExtensionInputEmitter';
import { ListenerManager } from '#/editor/gestures/ListenerManager';
import { Emitter } from '#/platform/events/Emitter';
import {
  type Camera,
  HardwareInputs,
  Ray,
  setRayFromCamera,
  Vector2,
  Vector3,
  VREventInputs,
} from '#/runtime';
import { DragGestureManager } from './drag/DragGestureManager';
import { type DragReport, DragStates, DragUtil } from './drag/DragUtil';

/** The indexes of a VR controller's buttons. */
const VRButtons = { DPAD: 0, INDEX_TRIGGER: 1, HAND_TRIGGER: 2, A: 3, B: 4 } as const;

/** Each array has one entry per controller. */
interface ControllersPayload {
  pointerPositions?: (Vector3 | null)[];
  buttons?: { pressed: boolean }[][];
}

interface PointerCallbacks {
  onStart(): void;
  onEnd(): void;
}

/** A 3D pointer: a point in front of the camera under the finger, or the tip of a VR controller. */
export class PointerTracker {
  private readonly emitter = new Emitter<{ start: []; end: [] }>();
  private readonly drags: DragGestureManager;
  private readonly vrListeners: ListenerManager;
  private readonly screenPoint = new Vector2();
  private readonly point = new Vector3();
  private readonly ray = new Ray();
  private lastCamera: Camera | null = null;
  private isTriggerPressed = false;

  /** Starts disabled. `getDistance` returns how far along a ray the pointer is, in metres. */
  constructor(
    inputEmitter: ExtensionInputEmitter,
    private readonly getDistance: (ray: Ray, isStart: boolean) => number = () => 0.1,
  ) {
    this.drags = new DragGestureManager(inputEmitter.inputEmitter());
    this.drags.removeInputHandlers();
    this.drags.addGesture(DragUtil.createGesture(DragUtil.createConfig(), this.onDrag));
    this.vrListeners = new ListenerManager(inputEmitter).registerListener(
      VREventInputs.CONTROLLERS_UPDATE,
      this.onControllers,
    );
    inputEmitter.on(HardwareInputs.VIEWPORT_UPDATED, (camera) => {
      this.lastCamera = camera;
      this.aim(camera);
    });
  }

  enable(): void {
    this.drags.addInputHandlers();
    this.vrListeners.setEnabled(true);
  }

  disable(): void {
    this.drags.removeInputHandlers();
    this.vrListeners.setEnabled(false);
  }

  position(): Vector3 {
    return this.point;
  }

  /** The distance from the camera. */
  distance(): number {
    return this.point.distanceTo(this.ray.origin);
  }

  camera(): Camera | null {
    return this.lastCamera;
  }

  /** In normalized screen coordinates. */
  pointer(): Vector2 {
    return this.screenPoint;
  }

  direction(): Vector3 {
    return this.ray.direction;
  }

  addCallbacks(callbacks: PointerCallbacks): void {
    this.emitter.on('start', () => callbacks.onStart());
    this.emitter.on('end', () => callbacks.onEnd());
  }

  private aim(camera: Camera, isStart = false): void {
    const ray = setRayFromCamera(this.ray, camera, this.screenPoint);
    ray.at(this.getDistance(ray, isStart), this.point);
  }

  private readonly onDrag = ({ state, position, camera }: DragReport): void => {
    this.screenPoint.copy(position);
    if (state === DragStates.Started) {
      this.aim(camera, true);
      this.emitter.emit('start');
    } else if (state === DragStates.Ended) {
      if (this.lastCamera) this.aim(this.lastCamera);
      this.emitter.emit('end');
    }
  };

  private readonly onControllers = ({ pointerPositions, buttons }: ControllersPayload): void => {
    const position = pointerPositions?.[0];
    if (position) this.point.copy(position);
    if (!buttons?.[0]?.length) return;
    const isPressed = Boolean(buttons[0][VRButtons.INDEX_TRIGGER]?.pressed);
    if (isPressed === this.isTriggerPressed) return;
    this.isTriggerPressed = isPressed;
    this.emitter.emit(isPressed ? 'start' : 'end');
  };
}
