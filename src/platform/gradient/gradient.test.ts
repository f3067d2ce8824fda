import { expect, test } from 'vitest';
import { alongAngle } from './alongAngle';
import { cssGradient } from './cssGradient';

const BOX = { width: 300, height: 100 };

test.each([
  ['horizontal', { start: { x: 0, y: 0.5 }, end: { x: 1, y: 0.5 } }, '90deg, red 0%, blue 100%'],
  ['inset points', { start: { x: 0.25, y: 0 }, end: { x: 0.75, y: 0 } }, '90deg, red 25%, blue 75%'],
  ['diagonal', { start: { x: 0, y: 0 }, end: { x: 1, y: 1 } }, '108.43deg, red 0%, blue 100%'],
  ['upwards', 0, '0deg, red 0%, blue 100%'],
])('CSS gradient: %s', (_, direction, style) => {
  expect(cssGradient(['red', 'blue'], undefined, direction, BOX)).toBe(`linear-gradient(${style})`);
});

test('native points for an angle match the CSS gradient', () => {
  const { start, end } = alongAngle(135, BOX.width, BOX.height);
  expect(cssGradient(['red', 'blue'], undefined, { start, end }, BOX)).toBe(
    'linear-gradient(135deg, red 0%, blue 100%)',
  );
});
