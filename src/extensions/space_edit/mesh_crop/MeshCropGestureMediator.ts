import { ListenerManager } from '#/editor/gestures/ListenerManager';
import type { PointerPayload } from '#/host/types';
import { NativeEventInputs, WebEventInputs } from '#/runtime';

/** Passes on presses and wheel turns while it is enabled. */
export class MeshCropGestureMediator extends ListenerManager {
  onPointerDown(listener: (event: PointerPayload) => void): void {
    this.registerListener(NativeEventInputs.POINTER_DOWN, listener);
  }

  onMouseWheel(listener: (delta: number) => void): void {
    this.registerListener(WebEventInputs.MOUSE_WHEEL, listener);
  }
}
