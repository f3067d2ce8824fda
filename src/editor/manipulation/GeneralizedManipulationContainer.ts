import {
  PointerDragAlongAxis,
  PointerDragHorizontal,
  PointerDragRotate,
  PointerDragUniformScale,
  PointerDragVertical,
  TwoTouchDragRotate,
  TwoTouchDragUniformScale,
  TwoTouchDragVertical,
} from './dragTools';

/** One instance of every drag tool. */
export class GeneralizedManipulationContainer {
  readonly pointerDragHorizontal = new PointerDragHorizontal();
  readonly pointerDragUniformScale = new PointerDragUniformScale();
  readonly pointerDragRotate = new PointerDragRotate();
  readonly pointerDragVertical = new PointerDragVertical();
  readonly pointerDragAlongAxis = new PointerDragAlongAxis();
  readonly twoTouchDragRotate = new TwoTouchDragRotate();
  readonly twoTouchDragUniformScale = new TwoTouchDragUniformScale();
  readonly twoTouchDragVertical = new TwoTouchDragVertical();
}
