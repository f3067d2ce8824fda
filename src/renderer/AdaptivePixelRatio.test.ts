import { expect, test } from 'vitest';
import { AdaptivePixelRatio } from './AdaptivePixelRatio';

test.each<[string, (ratio: number, frame: number) => number, number]>([
  ['fast', () => 17, 2],
  ['fast, with a stall in each sample', (_, frame) => (frame % 40 ? 17 : 2000), 2],
  ['a little too slow', (ratio) => Math.max(17, 7 * ratio ** 2), 1.4],
  ['too slow at any resolution', (ratio) => 100 * ratio ** 2, 1],
  ['busy loading at first', (ratio, frame) => (frame < 200 ? 60 : 17 * ratio ** 2), 1],
  ['a little busy at first', (ratio, frame) => (frame < 200 ? (frame % 4 ? 33 : 17) : 8 * ratio ** 2), 1],
  ['limited to 30 frames a second', () => 33, 2],
  ['limited to 30 frames a second, and then too slow', (ratio, frame) => (frame < 400 ? 33 : 33 * ratio), 1],
])('a device that is %s', (_, frameTime, expected) => {
  const pixelRatio = new AdaptivePixelRatio(2, 1);
  for (let frame = 0; frame < 1000; frame++) pixelRatio.addFrame(frameTime(pixelRatio.value, frame));
  expect(pixelRatio.value).toBeCloseTo(expected);
});
