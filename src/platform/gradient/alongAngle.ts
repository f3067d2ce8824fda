import type { Point } from './types';

/**
 * Start and end points of an angled gradient whose first and last colours touch the corners of a view of this size.
 */
export function alongAngle(angle: number, width: number, height: number): { start: Point; end: Point } {
  const x = Math.sin((angle * Math.PI) / 180);
  const y = -Math.cos((angle * Math.PI) / 180);
  const half = (Math.abs(x) * width + Math.abs(y) * height) / 2;
  const dx = (x * half) / width;
  const dy = (y * half) / height;
  return { start: { x: 0.5 - dx, y: 0.5 - dy }, end: { x: 0.5 + dx, y: 0.5 + dy } };
}
