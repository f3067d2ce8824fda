import type { Canvas } from '#/editor/contract/ExtensionAPI';
import { measureTouchPairs } from '#/editor/gestures/measureTouchPairs';
import { isRectangleSelection, type SampleTest } from '#/host/manipulation/samples';
import {
  calculateTwoTouchPinchDelta,
  calculateTwoTouchRotationAngle,
  calculateTwoTouchSwipeDelta,
} from '#/host/manipulation/twoTouches';
import type { Camera, Quaternion, Vector2, Vector3 } from '#/runtime';
import { ManipulationMediator, type ScreenPoint, type Touches, toTouchPair } from '../ManipulationMediator';

/** Turns drag steps into the translations, scale changes, rotations and camera moves of the crop. */
export class CropManipulationMediator extends ManipulationMediator {
  getDragHorizontalTranslationBy(
    current: ScreenPoint,
    previous: ScreenPoint,
    camera: Camera,
    point: Vector3,
    out: Vector3,
  ): Vector3 {
    this.setDragCursor('horizontal-pan');
    return this.tools.pointerDragHorizontal.getHorizontalTranslationBy(
      previous.x,
      previous.y,
      current.x,
      current.y,
      camera,
      point,
      out,
    );
  }

  getDragAlongAxisTranslateBy(
    current: ScreenPoint,
    previous: ScreenPoint,
    camera: Camera,
    point: Vector3,
    axis: Vector3,
    out: Vector3,
  ): Vector3 {
    this.setDragCursor('vertical-pan');
    return this.tools.pointerDragAlongAxis.getAxisTranslationBy(
      previous.x,
      current.x,
      previous.y,
      current.y,
      camera,
      point,
      axis,
      out,
    );
  }

  getDragUniformScaleBy(
    current: ScreenPoint,
    previous: ScreenPoint,
    scale: Vector3,
    factor: number,
    out: Vector3,
  ): Vector3 {
    this.setDragCursor('uniform-scale');
    return this.tools.pointerDragUniformScale.getUniformScaleBy(
      current.x - previous.x,
      current.y - previous.y,
      scale,
      factor,
      out,
    );
  }

  getDragUpAxisRotateBy(current: ScreenPoint, previous: ScreenPoint, out: Quaternion): Quaternion {
    this.setDragCursor('rotate-y');
    return this.tools.pointerDragRotate.getUpAxisRotateBy(current.x - previous.x, out);
  }

  getTwoTouchDragUniformScaleBy(
    current: Touches,
    previous: Touches,
    scale: Vector3,
    factor: number,
    out: Vector3,
  ): Vector3 {
    if (!this.readTouches(current, previous)) return out;
    const { getUniformScaleBy } = this.tools.twoTouchDragUniformScale;
    return measureTouchPairs(getUniformScaleBy, this.before, this.after, scale, factor, out);
  }

  getTwoTouchDragRotateBy(current: Touches, previous: Touches, out: Quaternion): Quaternion {
    if (!this.readTouches(current, previous)) return out;
    return measureTouchPairs(this.tools.twoTouchDragRotate.getRotationBy, this.before, this.after, out);
  }

  calculateTwoTouchPinchDelta(current: Touches, previous: Touches): number {
    this.readTouches(current, previous);
    return measureTouchPairs(calculateTwoTouchPinchDelta, this.before, this.after);
  }

  calculateTwoTouchRotationAngle(current: Touches, previous: Touches): number {
    this.readTouches(current, previous);
    return measureTouchPairs(calculateTwoTouchRotationAngle, this.before, this.after);
  }

  calculateTwoTouchSwipeDelta(current: Touches, previous: Touches, out: Vector2): Vector2 {
    this.readTouches(current, previous);
    return measureTouchPairs(calculateTwoTouchSwipeDelta, this.before, this.after, out);
  }

  /** Whether `test` holds for a point on or near the line between the two fingers. */
  isRectangleSelection(current: Touches, canvas: Canvas, test: SampleTest): boolean {
    const { x0, x1, y0, y1 } = toTouchPair(current, this.after);
    return isRectangleSelection(x0, x1, y0, y1, canvas, test);
  }
}
