import { act, render } from '@testing-library/react';
import { useContext, useEffect, useImperativeHandle } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { backButton } from '#/platform/backButton';
import { replace } from '#/platform/testing/replace';
import { createLocalFlagsManager } from '../flags/createLocalFlagsManager';
import { FlagsProvider } from '../flags/FlagsContext';
import type { Navigator } from '../types/Navigator';
import type { TransitionConfiguration } from '../types/TransitionConfiguration';
import { NavigatorBuilder, type NavigatorInstance } from './NavigatorBuilder';
import { ScreenContext } from './ScreenContext';

/** Every screen writes its name when it appears and when it goes. */
let seen: string[];
let navigator: Navigator;
let progress: unknown;
const leaveApp = vi.fn();
let pressBack: () => boolean;

interface Props {
  name: string;
  navigator: Navigator;
  ref?: React.Ref<unknown>;
  comments?: boolean;
}

function Screen({ name, navigator: given, ref, comments }: Props) {
  navigator = given;
  progress = useContext(ScreenContext).animatedValue;
  useEffect(() => {
    seen.push(`+${name}`);
    return () => void seen.push(`-${name}`);
  }, [name]);
  useImperativeHandle(ref, () => ({
    handleBackPress(goBack: () => boolean) {
      if (comments) given.setScreenProps({ comments: false });
      else goBack();
    },
  }));
  return null;
}

const builder = new NavigatorBuilder();
for (const name of ['FEED', 'PROFILE', 'SETTINGS']) builder.setComponent({ name }, Screen);
const Stack = builder.build({ initialScreen: { name: 'FEED' }, defaultScreen: { name: 'FEED' } });

function start(enableAnimatedScreens: boolean): NavigatorInstance {
  const instance: { current: NavigatorInstance | null } = { current: null };
  render(
    <FlagsProvider manager={createLocalFlagsManager({ enableAnimatedScreens })}>
      <Stack ref={instance} />
    </FlagsProvider>,
  );
  return instance.current as NavigatorInstance;
}

beforeEach(() => {
  vi.useFakeTimers();
  leaveApp.mockClear();
  seen = [];
  replace(backButton, {
    leaveApp,
    onPress(listener) {
      pressBack = listener;
      return () => {};
    },
  });
});
afterEach(() => {
  vi.useRealTimers();
});
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

test.each<[string, boolean, TransitionConfiguration]>([
  ['from a side', false, { direction: 'RIGHT', duration: 250 }],
  ['by the newer transitions', true, { transitionType: 'opacity' }],
])('a screen comes and goes %s, over the one below it', async (_, isAnimated, configuration) => {
  start(isAnimated);
  act(() => void navigator.pushScreen({ name: 'PROFILE' }, configuration));
  await wait(300);
  expect(seen).toEqual(['+FEED', '+PROFILE', '-FEED']);
  expect(progress).toHaveProperty('_value', 1);
  expect(navigator.transitionState).toBe('AT_REST');

  seen = [];
  act(() => void navigator.popScreen(configuration));
  await wait(300);
  expect(seen).toEqual(['+FEED', '-PROFILE']);
});

test('a screen without a movement is at rest at once', () => {
  start(true);
  act(() => void navigator.pushScreen({ name: 'PROFILE' }, { transitionType: 'none' }));
  expect(navigator.transitionState).toBe('AT_REST');
});

test('the back button asks the screen, goes back, and leaves the app from the last screen', async () => {
  const { pushScreen } = start(false);
  act(() => void pushScreen({ name: 'PROFILE', comments: true }));
  const names = () => navigator.getCurrentScreenProps();
  act(() => void pressBack());
  expect(names()).toEqual({ name: 'PROFILE', comments: false });
  act(() => void pressBack());
  expect(names()).toEqual({ name: 'FEED' });

  act(() => void pushScreen({ name: 'SETTINGS' }, { direction: 'LEFT', duration: 250 }));
  act(() => void pressBack());
  await wait(300);
  expect(names()).toEqual({ name: 'SETTINGS' });
  expect(leaveApp).not.toHaveBeenCalled();

  act(() => void pressBack());
  expect(pressBack()).toBe(true);
  expect(leaveApp).toHaveBeenCalledTimes(1);
});

test('fields that a link may bring never take the place of what the navigator gives', () => {
  const { pushScreen } = start(false);
  act(() => void pushScreen({ name: 'PROFILE', key: 'k', ref: 'r', navigator: 'n' }));
  expect(navigator.getHistory()).toEqual(['FEED', 'PROFILE']);
});

test('two screens of one name are a mistake', () => {
  expect(() => builder.setComponent({ name: 'FEED' }, Screen)).toThrow(
    'Setting the component for FEED twice!',
  );
});
