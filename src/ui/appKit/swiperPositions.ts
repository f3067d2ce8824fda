/** Offsets of equal-width pages: 0, -width, -2 * width and so on. */
export const createSwiperPositions = (count: number, pageWidth: number): number[] =>
  Array.from({ length: count }, (_, page) => (page === 0 ? 0 : -page * pageWidth));

/** Maps an offset to a percentage: 0 at the lowest position, 100 at the highest. */
export function interpolateChildAnimatedValue(positions: readonly number[]) {
  const inputRange = [...positions].sort((a, b) => a - b);
  const lowest = inputRange[0] ?? 0;
  const range = (inputRange.at(-1) ?? 0) - lowest;
  return {
    inputRange,
    outputRange: inputRange.map((position) => Math.ceil(((position - lowest) / range) * 100)),
  };
}

export interface Swipe {
  /** Drag distance, positive to the right. */
  distance: number;
  /** Release velocity, positive to the right. */
  velocity: number;
}

/** Returns the snap target of a swipe that started at a given page. */
export function swipeTarget(
  positions: readonly number[],
  index: number,
  { distance, velocity }: Swipe,
  threshold: number,
): number {
  const from = positions[index] ?? 0;
  if (Math.abs(distance) < threshold) return from;
  const released = from + distance;
  const forwards = velocity < 0 || (velocity === 0 && distance < 0);
  const beyond = positions.filter((position) => (forwards ? position < released : position > released));
  if (forwards) return beyond.length ? Math.max(...beyond) : Math.min(...positions);
  return beyond.length ? Math.min(...beyond) : Math.max(...positions);
}
