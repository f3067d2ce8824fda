import { OxlView } from '#/platform/ar';
import type { CameraFrame, Subscription } from '#/platform/ar/types';
import { Camera, HardwareInputs, Matrix4 } from '#/runtime';
import type { InputReceiver, InputSource } from '../types';

/** Tells a layer where the AR camera is. */
export class CameraInput implements InputSource {
  private subscription: Subscription | null = null;

  register(receiver: InputReceiver): void {
    this.subscription = OxlView.onDidUpdateFrame(({ worldTransform, projection }: CameraFrame) => {
      // A new one each time: touches keep the camera that they were seen with.
      const camera = new Camera(new Matrix4().fromArray(worldTransform), new Matrix4().fromArray(projection));
      receiver.emit(HardwareInputs.VIEWPORT_UPDATED, camera);
    });
  }

  unregister(): void {
    this.subscription?.remove();
    this.subscription = null;
  }
}
