import { expect, test } from 'vitest';
import { TapTracker } from './TapTracker';

const steps = {
  down: (tracker) => tracker.mouseDown(1, 0, 0),
  up: (tracker) => tracker.mouseUp(0, 0.01, 0),
  upElsewhere: (tracker) => tracker.mouseUp(0, 0.04, 0),
  secondButton: (tracker) => tracker.mouseDown(3, 0, 0),
  reenter: (tracker) => tracker.mouseEnter(0),
  wait: (tracker) => tracker.update(0.1),
  hold: (tracker) => tracker.update(0.4),
} satisfies Record<string, (tracker: TapTracker) => void>;

test.each([
  ['down hold up', ['single']],
  ['down hold up wait down hold up', ['double']],
  ['down up wait wait down up', ['single', 'single']],
  ['down up down up down up', []],
  ['down hold wait up', []],
  ['down up down hold wait up', []],
  ['down upElsewhere', []],
  ['down secondButton up', []],
  ['down reenter up', []],
])('%s', (script, expected) => {
  const tracker = new TapTracker();
  const taps: string[] = [];
  tracker.onSingleTap(() => taps.push('single'));
  tracker.onDoubleTap(() => taps.push('double'));
  for (const step of script.split(' ')) steps[step as keyof typeof steps](tracker);
  tracker.update(1);
  expect(taps).toEqual(expected);
});
