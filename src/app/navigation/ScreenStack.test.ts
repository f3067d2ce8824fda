import { expect, test, vi } from 'vitest';
import type { ScreenDescriptor } from '#/core/types/ScreenDescriptor';
import { ScreenStack } from './ScreenStack';

const SLIDE = { transitionType: 'left' } as const;
const screen = (name: string) => ({ name }) as ScreenDescriptor;

function createStack(...opened: string[]) {
  const stack = new ScreenStack({
    initialScreen: screen('S'),
    defaultScreen: screen('DEFAULT_SCREEN'),
    isRegistered: (name) => name === 'S',
  });
  for (const name of opened) stack.pushScreen(screen(name));
  const listener = vi.fn();
  stack.subscribe(listener);
  const names = () => stack.getEntries().map((entry) => entry.screen.name);
  const { navigator } = stack.getTop();
  return { stack, drawn: listener, names, navigator };
}

test('the stack rejects changes while the top screen is in transition', () => {
  const { stack, names } = createStack('A');
  expect(stack.pushScreen(screen('B'), SLIDE)).toBe(true);
  expect(stack.pushScreen(screen('C'))).toBe(false);
  expect(stack.popScreen()).toBe(false);
  expect(stack.popScreensUntil('S')).toBe(false);
  expect(stack.replaceScreen(screen('C'))).toBe(false);
  expect(names()).toEqual(['S', 'A', 'B']);

  stack.finalizeTransition('1');
  expect(stack.popScreen(SLIDE)).toBe(true);
  expect(names()).toEqual(['S', 'A', 'B']);
  stack.finalizeTransition('1');
  expect(names()).toEqual(['S', 'A']);
});

test('the history lists the screens that were on top, in order', () => {
  const { stack, navigator } = createStack('A', 'B');
  stack.popScreen();
  expect(navigator.getHistory()).toEqual(['S', 'A', 'B', 'A']);
});

test('screens are popped down to a name, if it is in the stack', () => {
  const { stack, names } = createStack('A', 'B');
  expect(stack.popScreensUntil('X')).toBe(false);
  expect(stack.popScreensUntil('B')).toBe(true);
  expect(names()).toEqual(['S', 'A', 'B']);
  expect(stack.popScreensUntil('S')).toBe(true);
  expect(names()).toEqual(['S']);
  stack.popScreen();
  expect(names()).toEqual(['DEFAULT_SCREEN']);
});

test('a replaced screen stays until the new one covers it', () => {
  const { stack, names } = createStack('A');
  stack.replaceScreen(screen('B'), SLIDE);
  expect(names()).toEqual(['S', 'A', 'B']);
  stack.finalizeTransition('1');
  expect(names()).toEqual(['S', 'B']);
  stack.replaceScreen(screen('C'));
  expect(names()).toEqual(['S', 'C']);
});

test('a transaction is applied atomically', () => {
  const { stack, drawn: listener, names } = createStack('A', 'B');
  const change = () => {
    stack.startTransaction();
    stack.popScreensUntil('A');
    stack.popScreen();
    stack.startTransaction();
    stack.pushScreen(screen('C'));
    stack.popScreen(SLIDE);
    stack.pushScreen(screen('D'), SLIDE);
  };
  change();
  expect(names()).toEqual(['S', 'A', 'B']);
  stack.rollbackTransaction();
  expect(listener).not.toHaveBeenCalled();

  change();
  stack.commitTransaction();
  expect(listener).toHaveBeenCalledTimes(1);
  expect(names()).toEqual(['S', 'C', 'D']);
});

test('a transition that ends inside a transaction stays ended after a commit or a rollback', () => {
  const { stack } = createStack();
  stack.pushScreen(screen('A'), SLIDE);
  stack.startTransaction();
  stack.finalizeTransition('0');
  stack.rollbackTransaction();
  expect(stack.pushScreen(screen('B'))).toBe(true);
});

test('screen props persist until the screen is popped', () => {
  const { stack, navigator } = createStack('A');
  stack.pushScreen(screen('B'));
  navigator.setScreenProps({ tab: 2 });
  stack.popScreen();
  expect(navigator.getCurrentScreenProps()).toEqual({ name: 'A', tab: 2 });
  stack.popScreen();
  expect(() => navigator.setScreenProps({ tab: 3 })).toThrow("Couldn't find stack entry with identifier 0.");
});

test.each([undefined, {} as ScreenDescriptor, screen('constructor')])(
  '%j is not a valid screen',
  (unknown) => {
    expect(() => createStack().stack.validateScreen(unknown)).toThrow(
      'Invalid screen provided to validateScreen',
    );
  },
);
