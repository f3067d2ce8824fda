/*
 * Turns the responder callbacks of a React Native view into inputs on a registered receiver. A
 * touch event goes out raw first and then, if a camera is known, again with screen points and
 * rays. Two-finger spreading is measured here, while one-finger gestures pass to a PanEventParser
 * that lives as long as the registration. The camera arrives through the receiver's emitter, so
 * register must run before touch points can be emitted, and disable forgets it.
 */
import { type GestureResponderEvent, type NativeTouchEvent, PanResponder } from 'react-native';
import { screen } from '#/platform/screen';
import {
  type Camera,
  HardwareInputs,
  type Input,
  makeInput,
  NativeEventInputs,
  type Ray,
  setRayFromCamera,
  Vector2,
  WebEventInputs,
} from '#/runtime';
import type { InputReceiver, InputSource, MultiPointerPayload, TouchArgs, TouchPoint } from '../types';
import { PanEventParser } from './PanEventParser';
import { toScreenPoint } from './screenPoints';

// The raw touches of the device.
const TOUCH_START = makeInput('TOUCH_START');
const TOUCH_MOVE = makeInput('TOUCH_MOVE');
const TOUCH_END = makeInput('TOUCH_END');

const returnTrue = () => true;

/** Converts touches on the layer above the 3D view into inputs. */
export class NativeUserInput implements InputSource {
  private receiver: InputReceiver | null = null;
  private panEventParser: PanEventParser | null = null;
  private isEnabled = false;
  private camera: Camera | null = null;
  /**
   * The most fingers seen at once since the last finger came down, so that an end event can still
   * tell a two-finger gesture.
   */
  private maxTouches = 0;

  /** The distance between two fingers at their last move; 0 before the first. */
  private fingerDistance = 0;
  private readonly fingers: [Vector2, Vector2] = [new Vector2(), new Vector2()];
  private readonly scratchPoint = new Vector2();

  /** Claims every touch on the view, unless another responder asks for it. */
  readonly panResponder = PanResponder.create({
    onStartShouldSetPanResponder: returnTrue,
    onStartShouldSetPanResponderCapture: returnTrue,
    onMoveShouldSetPanResponder: returnTrue,
    onMoveShouldSetPanResponderCapture: returnTrue,
    onPanResponderTerminationRequest: returnTrue,
    onShouldBlockNativeResponder: returnTrue,
    onPanResponderGrant: (_, gesture) => {
      if (this.isEnabled) this.panEventParser?.grant(gesture);
    },
    onPanResponderStart: (event) => {
      this.maxTouches = 0;
      // A new finger invalidates the previous measurements.
      this.fingerDistance = 0;
      // The grant of a gesture comes before its start, so this clears the move history without
      // losing the POINTER_DOWN.
      this.panEventParser?.reset();
      this.emitTouches(TOUCH_START, WebEventInputs.TOUCH_START, event);
    },
    onPanResponderMove: (event, gesture) => {
      this.emitTouches(TOUCH_MOVE, WebEventInputs.TOUCH_MOVE, event);
      this.measureFingers(event.nativeEvent.touches);
      if (this.isEnabled) this.panEventParser?.move(gesture);
    },
    // Runs for each lifted finger, with `touches` holding those still down: lifting one of two
    // gives 1 touch and a maxTouches of 2. Release follows the last finger.
    onPanResponderEnd: (event) => this.emitTouches(TOUCH_END, WebEventInputs.TOUCH_END, event),
    onPanResponderRelease: (_, gesture) => {
      this.emit(NativeEventInputs.MULTI_POINTER_UP);
      if (this.isEnabled) this.panEventParser?.release(gesture);
    },
  });

  register(receiver: InputReceiver): void {
    // Takes the listener off the former receiver, so registering twice doesn't leave two.
    this.unregister();
    this.receiver = receiver;
    this.panEventParser = new PanEventParser(receiver);
    this.enable();
  }

  unregister(): void {
    // Must come before the receiver is cleared, because the listener is removed through it.
    this.disable();
    this.panEventParser?.detach();
    this.panEventParser = null;
    this.receiver = null;
  }

  enable(): void {
    if (this.isEnabled) return;
    this.isEnabled = true;
    this.receiver?.runtimeEmitter().on(HardwareInputs.VIEWPORT_UPDATED, this.onViewportUpdated);
  }

  disable(): void {
    this.isEnabled = false;
    this.receiver?.runtimeEmitter().remove(HardwareInputs.VIEWPORT_UPDATED, this.onViewportUpdated);
    // After enabling again, touch points wait for the next viewport update.
    this.camera = null;
  }

  isEventsEnabled(): boolean {
    return this.isEnabled;
  }

  private emit(input: Input, payload?: unknown): void {
    if (this.isEnabled) this.receiver?.emit(input, payload);
  }

  private emitTouches(rawInput: Input, input: Input, event: GestureResponderEvent): void {
    this.emit(rawInput, event);
    const { touches } = event.nativeEvent;
    this.maxTouches = Math.max(this.maxTouches, touches.length);
    // Held in locals so that the closures below keep this event's camera when a later update
    // replaces the field.
    const { camera, maxTouches } = this;
    if (!camera) return;
    const args: TouchArgs = {
      touches: touches.map((touch) => this.touchPoint(touch, camera)),
      getCamera: () => camera,
      maxTouches,
    };
    this.emit(input, args);
  }

  private touchPoint({ pageX, pageY, identifier }: NativeTouchEvent, camera: Camera): TouchPoint {
    // The scratch point is shared by all touches; taking out x and y keeps each touch's own
    // numbers.
    const { x, y } = toScreenPoint(pageX, pageY, screen.screen(), this.scratchPoint);
    let ray: Ray | null = null;
    const getRay = () => {
      ray = setRayFromCamera(ray, camera, { x, y });
      return ray;
    };
    return { x, y, identifier, getRay };
  }

  private measureFingers(touches: readonly NativeTouchEvent[]): void {
    const [first, second] = touches;
    // Any count but two ends the measurement, so the next pair starts again at a factor of 1.
    if (!first || !second || touches.length > 2) {
      this.fingerDistance = 0;
      return;
    }
    const [a, b] = this.fingers;
    const distance = a.set(first.pageX, first.pageY).distanceTo(b.set(second.pageX, second.pageY));
    // Relative to the previous move, not to the start: 100 and then 150 pixels gives 1.5. A stored
    // 0 gives 1 and avoids dividing by zero.
    const spreadFactor = this.fingerDistance ? distance / this.fingerDistance : 1;
    this.fingerDistance = distance;
    const payload: MultiPointerPayload = { spreadFactor, touchCoordinates: this.fingers };
    this.emit(NativeEventInputs.MULTI_POINTER_DOWN, payload);
  }

  /**
   * An arrow property keeps `this` and is one function object, which `remove` needs to find the
   * listener.
   */
  private readonly onViewportUpdated = (camera: Camera): void => {
    this.camera = camera;
  };
}
