import type { CameraFrame, OxlView, SUBSCRIPTIONS, Subscription } from '#/platform/ar/types';
import { ARInputs, Camera, HardwareInputs, Matrix4 } from '#/runtime';
import type { InputReceiver, InputSource } from '../types';

/** What the AR session tells, and the inputs by which layers hear of it. */
const FORWARDED = {
  onDidAddAnchors: ARInputs.ANCHOR_DETECTED,
  onDidUpdateAnchors: ARInputs.ANCHOR_UPDATED,
  onDidRemoveAnchors: ARInputs.ANCHOR_REMOVED,
  onCameraDidChangeTrackingState: ARInputs.TRACKING_STATE_CHANGED,
  onSessionWasInterrupted: ARInputs.SESSION_INTERRUPTED,
  onSessionInterruptionEnded: ARInputs.SESSION_RESUMED,
  onDidFailWithError: ARInputs.SESSION_FAILED,
} as const satisfies Partial<Record<keyof typeof SUBSCRIPTIONS, string>>;

type Events = Pick<OxlView, keyof typeof FORWARDED | 'onDidUpdateFrame'>;

/** Brings the AR camera to layers. */
export class ARInput implements InputSource {
  private subscriptions: Subscription[] = [];

  constructor(private readonly view: Events) {}

  register(receiver: InputReceiver): void {
    this.unregister();
    this.subscriptions = (Object.keys(FORWARDED) as Array<keyof typeof FORWARDED>).map((name) =>
      this.view[name]((payload: unknown) => receiver.emit(FORWARDED[name], payload)),
    );
    const followCamera = ({ worldTransform, projection }: CameraFrame) => {
      // A new one each time: touches keep the camera that they were seen with.
      const camera = new Camera(new Matrix4().fromArray(worldTransform), new Matrix4().fromArray(projection));
      receiver.emit(HardwareInputs.VIEWPORT_UPDATED, camera);
    };
    this.subscriptions.push(this.view.onDidUpdateFrame(followCamera));
  }

  unregister(): void {
    for (const subscription of this.subscriptions) subscription.remove();
    this.subscriptions = [];
  }
}
