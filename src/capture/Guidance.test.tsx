/*
 * Renders the guidance line inside a faked AR context, with fake timers and a real input emitter,
 * and checks which text is visible after camera turns, waits and new frame counts. `open` builds
 * that setup and returns the handles that drive it. Followed and skipped tips are remembered in
 * the store, so the tests mount the component several times to see what carries over to the next
 * recording.
 */
import { act, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ARContext } from '#/app/contexts/ARContext';
import { store } from '#/platform/store';
import { Camera, HardwareInputs, InputEmitter, Matrix4 } from '#/runtime';
import { captureTips } from './captureTips';
import { Guidance } from './Guidance';

const MIN_FRAMES = 80;
const TIPS = captureTips(true);

beforeEach(() => vi.useFakeTimers());
// The store outlives a test, so the keys of the tips are removed here. Otherwise a tip followed in
// one test would be missing in the next.
afterEach(async () => {
  vi.useRealTimers();
  for (const { key } of TIPS) await store.remove(`ONBOARDING_${key}`);
});

async function open(tips = TIPS) {
  const inputs = new InputEmitter();
  const view = (frames: number | null, state = 'normal') => (
    <ARContext
      value={{
        startAR() {},
        stopAR() {},
        beginVideoMapping: async () => {},
        endVideoMapping: async () => {},
        sessionState: { state, reason: 'excessiveMotion' },
        mappingState: frames === null ? null : { progress: frames, nativeHandle: 1 },
      }}
    >
      <Guidance inputs={inputs} minFrames={MIN_FRAMES} tips={tips} />
    </ARContext>
  );
  const { rerender, unmount } = render(view(null));
  const wait = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
  // Lets promises that start on mount settle, such as the read of the hints, before a test looks
  // at the screen.
  await wait(0);
  return {
    unmount,
    wait,
    show: (frames: number | null, state?: string) => rerender(view(frames, state)),
    turn: (yaw: number) =>
      act(() => inputs.emit(HardwareInputs.VIEWPORT_UPDATED, new Camera(new Matrix4().makeRotationY(yaw)))),
  };
}

/**
 * Undefined when the element is absent, which is how the tests tell a tip from a hint.
 */
const tip = () => screen.queryByTestId('capture_tip')?.textContent;
const hint = () => screen.queryByTestId('capture_guidance')?.textContent;

test('a tip goes once it was followed, and is never shown again', async () => {
  const first = await open();
  expect(tip()).toBeUndefined();
  first.show(1);
  expect(tip()).toBe('Turn slowly to the side');
  first.turn(0);
  // Half a radian is not enough to complete the tip, even after five more seconds.
  first.turn(0.5);
  await first.wait(5000);
  expect(tip()).toBe('Turn slowly to the side');
  // Warnings take its place.
  first.show(9, 'limited');
  expect([tip(), hint()]).toEqual([undefined, 'Slow down, the image is blurry']);
  first.show(10);
  first.turn(0.5);
  // After the warning, one more radian of yaw completes the turn, and the next tip follows within
  // a second.
  first.turn(1.5);
  await first.wait(1000);
  expect(tip()).toBe('Now take a step to the side');
  // A device that does not know its position.
  await first.wait(10_000);
  expect(tip()).toBe('Turn to the grey on the map');
  // At 80 frames `frames < minFrames` no longer holds, so the tip gives way to the hint.
  first.show(MIN_FRAMES);
  expect([tip(), hint()]).toEqual([undefined, 'Ready to stop, or walk on for more']);
  first.unmount();

  const second = await open();
  second.show(1);
  expect([tip(), hint()]).toEqual([undefined, 'Walk slowly around the place']);
});

test('skipping a tip leaves the others for the next recording; without the flag there are none', async () => {
  const first = await open();
  first.show(1);
  // Skipping silences the tips for this recording but marks only the first as seen, so the next
  // recording starts with the second.
  fireEvent.click(screen.getByTestId('skip_tip_button'));
  expect([tip(), hint()]).toEqual([undefined, 'Walk slowly around the place']);
  await first.wait(0);
  first.unmount();
  const second = await open();
  second.show(1);
  expect(tip()).toBe('Now take a step to the side');
  second.unmount();
  const third = await open([]);
  third.show(1);
  expect(tip()).toBeUndefined();
});
