/*
 * Sends DOM events to a rendered TouchLayer and checks the inputs that come out at the receiver.
 * The receiver records each input with a short summary and passes it on to a real emitter, which
 * also delivers the camera. One NativeUserInput serves all tests, so beforeEach registers it anew
 * and empties the record. Expected numbers follow from a 200 by 400 screen, where 10 pixels across
 * are 0.1.
 */
import { render } from '@testing-library/react';
import { beforeEach, expect, test } from 'vitest';
import { screen } from '#/platform/screen';
import { replace } from '#/platform/testing/replace';
import { Camera, HardwareInputs, type Input, InputEmitter, Matrix4 } from '#/runtime';
import type { MultiPointerPayload, PointerMovePayload, TouchArgs } from '../types';
import { NativeUserInput } from './NativeUserInput';
import { TouchLayer } from './TouchLayer';

const size = () => ({ width: 200, height: 400, fontScale: 1 });
/**
 * As wide to tall as the screen, 1 to 2. With the right edge at 1 and the near plane at 1, the
 * screen's side lies 45 degrees off the view direction.
 */
const camera = new Camera(new Matrix4(), new Matrix4().makePerspective(-1, 1, 2, -2, 1, 9));

const emitter = new InputEmitter();
const input = new NativeUserInput();
let received: Array<[input: Input, summary?: unknown]>;
let layer: Element;
/**
 * Stamped on events and raised each time, since gesture velocity divides by the time between
 * moves.
 */
let time = 1;

/** Snapshots the comparable fields of a payload. */
function summarize(payload: unknown): unknown {
  // Tells payloads apart by their fields. maxTouches is at least 1 once a finger has come down,
  // and a POINTER_DOWN is what remains without a delta.
  const { touches, maxTouches } = payload as TouchArgs;
  if (maxTouches) return `${touches.length} of ${maxTouches}`;
  const { spreadFactor } = payload as MultiPointerPayload;
  if (spreadFactor) return spreadFactor;
  const { x, y, delta } = payload as PointerMovePayload;
  return delta ? [x, y, delta.x, delta.y] : [x, y];
}

const receiver = {
  runtimeEmitter: () => emitter,
  emit(input: Input, payload?: unknown) {
    // Raw touch inputs carry the event itself, so just their name is kept. The WEB_TOUCH_ names
    // don't match the prefix and are summarized.
    received.push(payload && !input.startsWith('TOUCH_') ? [input, summarize(payload)] : [input]);
    emitter.emit(input, payload);
  },
};

beforeEach(() => {
  replace(screen, { window: size, screen: size });
  received = [];
  // Before register, which adds the viewport listeners that the camera on the next lines has to
  // reach.
  emitter.removeAllListeners();
  input.register(receiver);
  emitter.emit(HardwareInputs.VIEWPORT_UPDATED, camera);
  layer = render(<TouchLayer input={input} />).container.firstElementChild as Element;
});

type Finger = readonly [identifier: number, pageX: number, pageY: number];

/** `changed` is the finger that the event is about, `others` the other fingers that are down. */
function touch(type: 'start' | 'move' | 'end', changed: Finger, ...others: Finger[]) {
  const list = (fingers: Finger[]) =>
    fingers.map(([identifier, pageX, pageY]) => ({
      identifier,
      pageX,
      pageY,
      clientX: pageX,
      clientY: pageY,
      target: layer,
    }));
  // A lifted finger is no longer among the touches. Sorting by identifier keeps the order of the
  // fingers the same, whichever of them changed.
  const down = type === 'end' ? others : [changed, ...others].sort(([a], [b]) => a - b);
  const event = new Event(`touch${type}`, { bubbles: true });
  // timeStamp has no setter on an Event, so assigning it along with the touch lists would throw.
  Object.defineProperty(event, 'timeStamp', { value: time++ });
  layer.dispatchEvent(Object.assign(event, { touches: list(down), changedTouches: list([changed]) }));
}

const namesOf = () => received.map(([name]) => name);
const summariesOf = (name: Input) => received.filter(([each]) => each === name).map(([, summary]) => summary);

test('a mouse acts as a single touch', () => {
  const mouse = (type: string, pageX: number, buttons: number) => {
    const event = new Event(`mouse${type}`, { bubbles: true });
    Object.defineProperty(event, 'timeStamp', { value: time++ });
    layer.dispatchEvent(Object.assign(event, { pageX, pageY: 200, buttons, altKey: false, ctrlKey: false }));
  };
  mouse('down', 100, 1);
  mouse('move', 150, 1);
  mouse('up', 150, 0);
  // Pixel 150 of 200 is 0.5. The first move has no predecessor, hence its delta of 0, while the
  // release reports 0 - 0.5 from its origin at pixel 100.
  expect(summariesOf('POINTER_MOVE')).toEqual([[0.5, 0, 0, 0]]);
  expect(summariesOf('POINTER_UP')).toEqual([[0.5, 0, -0.5, 0]]);
  expect(summariesOf('WEB_TOUCH_END')).toEqual(['0 of 1']);
});

// Pixel 0, 0 maps to -1, 1. The list also fixes the order: the grant comes before the start, and
// the multi-pointer end before POINTER_UP.
test('a tap, from the corner of the screen', () => {
  touch('start', [0, 0, 0]);
  touch('end', [0, 0, 0]);
  expect(received).toEqual([
    ['POINTER_DOWN', [-1, 1]],
    ['TOUCH_START'],
    ['WEB_TOUCH_START', '1 of 1'],
    ['TOUCH_END'],
    ['WEB_TOUCH_END', '0 of 1'],
    ['MULTI_POINTER_UP'],
    ['POINTER_UP', [-1, 1, 0, 0]],
  ]);
});

test('a drag becomes a pinch and a drag again', () => {
  touch('start', [0, 50, 200]);
  touch('move', [0, 60, 200]);
  touch('move', [0, 70, 200]);
  touch('start', [1, 170, 200], [0, 70, 200]);
  touch('move', [1, 170, 200], [0, 70, 200]);
  // The fingers go from 100 to 150 pixels apart, a factor of 1.5.
  touch('move', [1, 220, 200], [0, 70, 200]);
  touch('end', [0, 70, 200], [1, 220, 200]);
  // The new finger clears the old distance, so the move to 130 pixels apart reports 1 instead of
  // 130 / 150.
  touch('start', [0, 100, 200], [1, 220, 200]);
  touch('move', [0, 90, 200], [1, 220, 200]);
  touch('end', [0, 90, 200], [1, 220, 200]);
  // Finger 1 was last at 220, but two-finger moves leave no previous position, so this move
  // reports 0 and the next one 50 pixels, or 0.5.
  touch('move', [1, 100, 200]);
  touch('move', [1, 150, 200]);
  touch('end', [1, 150, 200]);
  expect(summariesOf('MULTI_POINTER_DOWN')).toEqual([1, 1.5, 1]);
  const moves = summariesOf('POINTER_MOVE') as number[][];
  expect(moves.map(([, , deltaX]) => deltaX)).toEqual([0, expect.closeTo(0.1), 0, expect.closeTo(0.5)]);
  expect(summariesOf('WEB_TOUCH_END')).toEqual(['1 of 2', '1 of 2', '0 of 2']);
});

test('payloads keep the camera of their event', () => {
  let first: TouchArgs | undefined;
  emitter.on('WEB_TOUCH_START', (args: TouchArgs) => {
    first = args;
  });
  touch('start', [0, 200, 200]);
  // Replaces the camera before the ray is asked for; the ray must still come from the first one.
  emitter.emit(HardwareInputs.VIEWPORT_UPDATED, new Camera(new Matrix4().makeRotationY(1)));
  touch('end', [0, 200, 200]);
  const direction = first?.touches[0]?.getRay().direction;
  // Pixel 200 is x = 1 and y = 0, so the ray runs along (1, 0, -1), normalized.
  expect(direction?.toArray()).toEqual([expect.closeTo(Math.SQRT1_2), 0, expect.closeTo(-Math.SQRT1_2)]);
});

test('a touch that another responder takes emits no end event', () => {
  touch('start', [0, 0, 0]);
  received = [];
  // A cancelled touch terminates the responder instead of releasing it, and the pan responder has
  // no handler for that.
  layer.dispatchEvent(
    Object.assign(new Event('touchcancel', { bubbles: true }), {
      touches: [],
      changedTouches: [{ identifier: 0, target: layer }],
    }),
  );
  expect(namesOf()).not.toContain('POINTER_UP');
  expect(namesOf()).not.toContain('MULTI_POINTER_UP');
});

test('without a camera no touch points are emitted, and without a receiver nothing is', () => {
  // Disabling drops the camera, and no update follows here to bring one back.
  input.disable();
  input.enable();
  touch('start', [0, 0, 0]);
  touch('end', [0, 0, 0]);
  expect(namesOf()).not.toContain('WEB_TOUCH_START');
  input.unregister();
  received = [];
  touch('start', [0, 0, 0]);
  touch('end', [0, 0, 0]);
  expect(received).toEqual([]);
});
