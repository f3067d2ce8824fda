import {
  type Camera,
  type Entity,
  HardwareInputs,
  NativeEventInputs,
  PersistenceType,
  type Range,
  Transform,
  Vector3,
} from '#/runtime';
import type { ExtensionAPI } from '../contract/ExtensionAPI';
import { ListenerManager, type Subscribable } from '../gestures/ListenerManager';

const pose = new Transform();
const forward = new Vector3();

/** Floats a preview in front of the camera. A pinch scales it; any other gesture places a copy. */
export class CameraPlacer {
  private readonly listeners: ListenerManager;
  private scale: number;
  private subjectDistance = 1;
  private hasPinched = false;

  constructor(
    _api: ExtensionAPI,
    inputEmitter: Subscribable,
    private readonly preview: Entity,
    scaleRange: Range,
  ) {
    this.scale = scaleRange.average();
    this.listeners = new ListenerManager(inputEmitter)
      .registerListener(HardwareInputs.VIEWPORT_UPDATED, this.followCamera)
      .registerListener(NativeEventInputs.MULTI_POINTER_DOWN, ({ spreadFactor }) => {
        this.hasPinched = true;
        this.scale = scaleRange.clamp(this.scale * spreadFactor);
      })
      .registerListener(NativeEventInputs.POINTER_UP, () => {
        if (!this.hasPinched) this.place();
        this.hasPinched = false;
      });
  }

  onEnterFocus(): void {
    this.listeners.setEnabled(true);
  }

  onExitFocus(): void {
    this.listeners.setEnabled(false);
  }

  setSubjectDistance(metres: number): void {
    this.subjectDistance = metres;
  }

  place(): Entity {
    return this.preview.clone().makeSynchronized().setPersistence(PersistenceType.Scene);
  }

  private readonly followCamera = (camera: Camera): void => {
    camera.getTransform(pose).position.addScaledVector(camera.getForward(forward), this.subjectDistance);
    pose.scale.setScalar(this.scale);
    this.preview.transform().setTransform(pose);
  };
}
