import type { CameraFrame, OxlView, SUBSCRIPTIONS, Subscription } from '#/platform/ar/types';
import { ARInputs, Camera, HardwareInputs, Matrix4 } from '#/runtime';
import type { InputReceiver, InputSource } from '../types';

/** Maps AR session events to layer inputs. */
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

/** Emits the AR camera as a layer input. */
export class ARInput implements InputSource {
  private subscriptions: Subscription[] = [];

  constructor(private readonly view: Events) {}

  register(receiver: InputReceiver): void {
    this.unregister();
    this.subscriptions = (Object.keys(FORWARDED) as Array<keyof typeof FORWARDED>).map((name) =>
      this.view[name]((payload: unknown) => receiver.emit(FORWARDED[name], payload)),
    );
    const followCamera = ({ worldTransform, projection }: CameraFrame) => {
      // A new camera each time, since touches keep a reference to theirs.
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
