import { MouseCodes } from '#/runtime';
import { GestureContainer, INSTANT_DRAG } from '../GestureContainer';

/** The drags that move the ground. One finger is left to the view's camera controls. */
export class FilterGestureContainer extends GestureContainer {
  readonly pointerDragSelect = this.addDragSelect({
    ...INSTANT_DRAG,
    mouseButton: MouseCodes.PRIMARY,
    touchCount: 0,
  });
  readonly twoTouchDragSelect = this.addDragSelect({ ...INSTANT_DRAG, touchCount: 2 });
}
