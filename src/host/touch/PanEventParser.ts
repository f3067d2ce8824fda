/*
 * Turns the running state of a pan gesture into pointer inputs, with positions from -1 to 1, y up.
 * A gesture runs through grant, moves and release, and the last position is kept between moves to
 * get their deltas. A reset drops that position whenever the fingers change. Nothing is emitted
 * until the receiver's emitter has delivered a camera.
 */
import type { PanResponderGestureState } from 'react-native';
import { screen } from '#/platform/screen';
import { type Camera, HardwareInputs, NativeEventInputs, Ray, setRayFromCamera, Vector2 } from '#/runtime';
import type { InputReceiver, PointerMovePayload, PointerPayload, PointerUpPayload } from '../types';
import { toScreenPoint } from './screenPoints';

type Gesture = Pick<
  PanResponderGestureState,
  'x0' | 'y0' | 'dx' | 'dy' | 'moveX' | 'moveY' | 'vx' | 'vy' | 'numberActiveTouches'
>;

/** Emits one-finger gestures to a layer, once there is a camera. */
export class PanEventParser {
  private camera: Camera | null = null;
  private hasPrevious = false;
  private readonly previous = new Vector2();
  private readonly current = new Vector2();
  private readonly delta = new Vector2();
  private readonly velocity = new Vector2();
  private readonly origin = new Vector2();
  private readonly ray = new Ray();

  constructor(private readonly receiver: InputReceiver) {
    // Field initializers run before this body, so the handler declared below already exists.
    receiver.runtimeEmitter().on(HardwareInputs.VIEWPORT_UPDATED, this.onViewportUpdated);
  }

  /** Stops following the camera. */
  detach(): void {
    this.receiver.runtimeEmitter().remove(HardwareInputs.VIEWPORT_UPDATED, this.onViewportUpdated);
  }

  grant({ x0, y0 }: Gesture): void {
    if (!this.camera) return;
    const point = toScreenPoint(x0, y0, screen.window(), this.current);
    this.receiver.emit(NativeEventInputs.POINTER_DOWN, this.payload(point, this.camera));
  }

  move({ numberActiveTouches, moveX, moveY, vx, vy }: Gesture): void {
    // With more fingers the position may jump from one to another, so the next one-finger move
    // starts with a delta of 0.
    if (numberActiveTouches !== 1) {
      this.reset();
      return;
    }
    const size = screen.window();
    const point = toScreenPoint(moveX, moveY, size, this.current);
    // On a width of 200, going from 60 to 70 pixels is -0.4 to -0.3, a delta of 0.1.
    if (this.hasPrevious) this.delta.subVectors(point, this.previous);
    else this.delta.set(0, 0);
    this.previous.copy(point);
    this.hasPrevious = true;
    // Checked after the position is stored, so moves made without a camera still count for the
    // next delta.
    if (!this.camera) return;
    // Velocity is scaled like positions: the full width or height spans 2, and y is negated to
    // point up.
    const payload: PointerMovePayload = {
      ...this.payload(point, this.camera),
      delta: this.delta,
      velocity: this.velocity.set((vx / size.width) * 2, (-vy / size.height) * 2),
    };
    this.receiver.emit(NativeEventInputs.POINTER_MOVE, payload);
  }

  release({ x0, y0, dx, dy }: Gesture): void {
    this.reset();
    if (!this.camera) return;
    const size = screen.window();
    const origin = toScreenPoint(x0, y0, size, this.origin);
    // The start plus the total movement, which also holds for a tap: without a move, dx and dy are
    // 0.
    const point = toScreenPoint(x0 + dx, y0 + dy, size, this.current);
    // Here delta points from the release back to the origin, the reverse of a move's: 0 to 0.5
    // gives -0.5.
    const payload: PointerUpPayload = {
      ...this.payload(point, this.camera),
      origin,
      delta: new Vector2().subVectors(origin, point),
    };
    this.receiver.emit(NativeEventInputs.POINTER_UP, payload);
  }

  /** Resets the move delta, after a change of finger or a pause. */
  reset(): void {
    this.hasPrevious = false;
  }

  /** Copies its data, since an input may be delivered after later ones have arrived. */
  private payload({ x, y }: Vector2, camera: Camera): PointerPayload {
    return {
      x,
      y,
      getCamera: () => camera,
      // The ray is computed when asked for, from the position and camera held by this payload.
      getRay: () => setRayFromCamera(this.ray, camera, { x, y }),
    };
  }

  private readonly onViewportUpdated = (camera: Camera): void => {
    this.camera = camera;
  };
}
