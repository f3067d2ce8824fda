import { expect, test } from 'vitest';
import { createSwiperPositions, interpolateChildAnimatedValue, swipeTarget } from './swiperPositions';

const PAGES = createSwiperPositions(3, 400);

test('computes the offsets and percentages of equal-width pages', () => {
  expect(PAGES).toEqual([0, -400, -800]);
  expect(interpolateChildAnimatedValue(PAGES)).toEqual({
    inputRange: [-800, -400, 0],
    outputRange: [0, 50, 100],
  });
});

test.each([
  ['far enough to the left', 0, -100, -1, -400],
  ['too short', 0, -60, -1, 0],
  ['to the left, but released to the right', 0, -100, 1, 0],
  ['released at rest: distance decides', 0, -100, 0, -400],
  ['over more than one page', 0, -500, -1, -800],
  ['beyond the last page', 2, -100, -1, -800],
  ['beyond the first page', 0, 100, 1, 0],
  ['beyond the first page, released to the left', 0, 100, -1, 0],
  ['back by one page', 2, 100, 1, -400],
])('a swipe %s', (_, page, distance, velocity, target) => {
  expect(swipeTarget(PAGES, page, { distance, velocity }, 80)).toBe(target);
});
