import { expect, test } from 'vitest';
import { createMockPointerMoveArgs } from '#/host/mocks/pointerArgs';
import { InputEmitter } from '#/runtime';
import { DragGestureManager } from './DragGestureManager';
import { type DragConfig, DragUtil } from './DragUtil';

const { createConfig, createGesture, createScreenDomain } = DragUtil;
const LEFT = createScreenDomain(-1, -1, 0, 1);

function setup(config: DragConfig) {
  const emitter = new InputEmitter();
  const manager = new DragGestureManager(emitter);
  const states: string[] = [];
  const running: number[] = [];
  const gesture = createGesture(config, ({ state, runningVelocity }) => {
    states.push(state);
    running.push(runningVelocity.x * 8);
  });
  manager.addGesture(gesture);
  const send = (input: string, x: number) => emitter.emit(input, { ...createMockPointerMoveArgs(), x });
  return { manager, gesture, states, running, send };
}

test.each([
  ['from the border of the entry domain', 0, -0.5, ['Started', 'Moved', 'Success', 'Ended']],
  ['to outside the exit domain', -0.5, 0.5, ['Started', 'Moved', 'Canceled', 'Ended']],
  ['from outside the entry domain', 0.5, -0.5, []],
])('a drag %s', (_, from, to, expected) => {
  const { states, send } = setup(createConfig(1, LEFT, LEFT));
  send('POINTER_DOWN', from);
  send('POINTER_MOVE', to);
  send('POINTER_UP', to);
  expect(states).toEqual(expected);
});

test.each([
  [0, [0, 0, 0, 0, 0]],
  [3, [0, 1, 2, 2, 2]],
  [9, [0, 1, 2, 3, 4]],
])('running velocity with period %i, also when the history is reused', (period, expected) => {
  const { running, send } = setup(createConfig(period));
  for (const moves of [1, 4]) {
    running.length = 0;
    send('POINTER_DOWN', 0);
    for (let i = 1; i <= moves; i++) send('POINTER_MOVE', i / 8);
  }
  expect(running).toEqual(expected);
});

test('disabling cancels the drag and drops further input', () => {
  const { manager, states, send } = setup(createConfig());
  send('POINTER_DOWN', 0);
  manager.setEnabled(false);
  send('POINTER_DOWN', 0);
  expect(states).toEqual(['Started', 'Canceled', 'Ended']);
});

test('rejects invalid and repeated gestures', () => {
  const { manager, gesture } = setup(createConfig());
  expect(() => manager.addGesture(gesture)).toThrow('Already added this gesture');
  expect(() => setup(createConfig(201))).toThrow('_maxPossibleHistory(200)');
  expect(() => setup(createConfig(1, LEFT, createScreenDomain(0, 0, 1, 2)))).toThrow(
    'exit max y must be <= 1',
  );
});
