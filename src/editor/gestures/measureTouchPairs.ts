import type { TouchPair } from '#/host/selection/events';

/** A function of the first two touches of an earlier and a later event. */
export type TwoTouchTool<Rest extends unknown[], Result> = (
  previousX0: number,
  previousX1: number,
  previousY0: number,
  previousY1: number,
  x0: number,
  x1: number,
  y0: number,
  y1: number,
  ...rest: Rest
) => Result;

/** Calls a two-touch function with the eight coordinates of two touch pairs, in the order that it expects. */
export function measureTouchPairs<Rest extends unknown[], Result>(
  measure: TwoTouchTool<Rest, Result>,
  a: TouchPair,
  b: TouchPair,
  ...rest: Rest
): Result {
  return measure(a.x0, a.x1, a.y0, a.y1, b.x0, b.x1, b.y0, b.y1, ...rest);
}
