import { act, createEvent, fireEvent, screen as page, render } from '@testing-library/react';
import { Animated, Text } from 'react-native';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AnimatedToast } from './AnimatedToast';
import { HorizontalSwiper } from './HorizontalSwiper';
import { ModalController } from './ModalController';

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});
const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
const getTransform = (id: string) => page.getByTestId(id).style.transform;

test('a toast auto-collapses and reappears only when expanded again', async () => {
  const toast = (expanded: boolean, message = 'Offline') => (
    <AnimatedToast expanded={expanded} message={message} collapseAfter={3000} duration={100} topOffset={5} />
  );
  const view = render(toast(false));
  const offset = () => /translateY\((.*)px\)/.exec(view.container.innerHTML)?.[1];
  const hidden = offset();
  view.rerender(toast(true));
  await wait(200);
  expect(offset()).toBe('5');
  await wait(3000);
  expect(offset()).toBe(hidden);
  view.rerender(toast(true, 'Still offline'));
  await wait(200);
  expect(offset()).toBe(hidden);
  view.rerender(toast(false));
  view.rerender(toast(true));
  await wait(200);
  expect(offset()).toBe('5');
});

test('rapid toggles open a modal once and log one analytics event', async () => {
  const logEvent = vi.fn();
  render(
    <ModalController modalName="Sheet" analytics={{ logEvent }}>
      {({ isOpen, toggleIsOpen }) => <Text onPress={toggleIsOpen}>{isOpen ? 'open' : 'closed'}</Text>}
    </ModalController>,
  );
  fireEvent.click(page.getByText('closed'));
  await wait(100);
  fireEvent.click(page.getByText('closed'));
  await wait(499);
  expect(logEvent).not.toHaveBeenCalled();
  await wait(1);
  expect(page.getByText('open')).toBeTruthy();
  expect(logEvent.mock.calls).toEqual([['open_Sheet']]);
});

function mockSwiper() {
  const onIndexChanged = vi.fn();
  const swiper = (positionIndex: number) => (
    <HorizontalSwiper
      positions={[0, -400, -800]}
      positionIndex={positionIndex}
      width={1200}
      height={100}
      onIndexChanged={onIndexChanged}
    >
      {() => <Text>pages</Text>}
    </HorizontalSwiper>
  );
  return { onIndexChanged, swiper };
}

test('a swiper moves to the controlled index without firing its callback', async () => {
  const { onIndexChanged, swiper } = mockSwiper();
  const view = render(swiper(0));
  view.rerender(swiper(2));
  await wait(400);
  expect(getTransform('horizontal_swiper')).toBe('translateX(-800px)');
  view.rerender(swiper(3));
  await wait(400);
  expect(getTransform('horizontal_swiper')).toBe('translateX(-800px)');
  expect(onIndexChanged).not.toHaveBeenCalled();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  expect(() => render(swiper(3))).toThrow('Position index must be within number of positions!');
});

test('a page that is chosen during a slide to another one is kept', async () => {
  // Like a real animation, each one interrupts the last.
  let interrupt: Animated.EndCallback | undefined;
  vi.spyOn(Animated, 'timing').mockImplementation(
    () =>
      ({
        start(end) {
          interrupt?.({ finished: false });
          interrupt = end;
        },
      }) as Animated.CompositeAnimation,
  );
  const { onIndexChanged, swiper } = mockSwiper();
  const view = render(swiper(0));
  const pages = page.getByText('pages');
  for (const [type, pageX] of [
    ['mouseDown', 300],
    ['mouseMove', 280],
    ['mouseMove', 100],
    ['mouseUp', 100],
  ] as const) {
    await wait(10);
    // The test DOM computes no page coordinates.
    fireEvent(
      pages,
      Object.defineProperty(createEvent[type](pages, { buttons: 1 }), 'pageX', { value: pageX }),
    );
  }
  expect(interrupt).toBeDefined();
  view.rerender(swiper(2));
  expect(onIndexChanged).not.toHaveBeenCalled();
});
