import { Vector2 } from '#/runtime';

// A finger covers more than one point. These functions sample the points around it, nearest first.

/** Receives the same vector for every sample. */
export type SampleTest = (position: Vector2) => boolean;

interface Canvas {
  width: number;
  height: number;
}

export const defaultSquareSelectionConfig = { iterations: 9, distance: 0.25 };
export const defaultRectangleSelectionConfig = {
  lengthIterations: 13,
  heightIterations: 7,
  heightDistance: 0.15,
};

type SquareSelectionConfig = Partial<typeof defaultSquareSelectionConfig>;
type RectangleSelectionConfig = Partial<typeof defaultRectangleSelectionConfig>;

/** Returns whether the test passes for a point in the square around (x, y), sampled in a spiral. */
export function isSquareSelection(
  x: number,
  y: number,
  canvas: Canvas,
  test: SampleTest,
  config: SquareSelectionConfig = defaultSquareSelectionConfig,
): boolean {
  const { iterations: count, distance } = withDefaults(config, defaultSquareSelectionConfig);
  const sample = new Vector2(x, y);
  if (count === 0) return false;
  if (count === 1 || distance === 0) return test(sample);

  const step = distance / count;
  const aspect = canvas.height / canvas.width;
  const start = Math.floor(count / 2) + 1;
  const low = Math.ceil(count / 2);
  // Column and row.
  const at: [number, number] = [start, start];
  const lowest: [number, number] = [low, low];
  const highest: [number, number] = [start, start];
  for (let leg = 0; Math.min(...lowest) >= 0 && Math.max(...highest) <= count; leg++) {
    const axis = leg % 2 === 0 ? 0 : 1;
    const direction = leg % 4 < 2 ? -1 : 1;
    const bounds = direction < 0 ? lowest : highest;
    for (; (bounds[axis] - at[axis]) * direction >= 0; at[axis] += direction) {
      sample.set(x + (at[0] * step - distance / 2) * aspect, y + at[1] * step - distance / 2);
      if (test(sample)) return true;
    }
    bounds[axis] += direction;
  }
  return false;
}

/** Returns whether the test passes for a point on the line through two touches, sampled from the middle outwards. */
export function isRectangleSelection(
  x0: number,
  x1: number,
  y0: number,
  y1: number,
  canvas: Canvas,
  test: SampleTest,
  config: RectangleSelectionConfig = defaultRectangleSelectionConfig,
): boolean {
  const { lengthIterations, heightIterations, heightDistance } = withDefaults(
    config,
    defaultRectangleSelectionConfig,
  );
  const sample = new Vector2(x0, y0);
  if (lengthIterations === 0 || heightIterations === 0) return false;
  if (x0 === x1 && y0 === y1) return test(sample);

  const length = Math.hypot(x1 - x0, y1 - y0);
  const directionX = ((x1 - x0) / length) * (canvas.height / canvas.width);
  const directionY = (y1 - y0) / length;
  for (const i of indicesFromMiddle(lengthIterations)) {
    let x = x0 + ((x1 - x0) * i) / lengthIterations;
    let y = y0 + ((y1 - y0) * i) / lengthIterations;
    if (heightIterations === 1 || heightDistance === 0) {
      if (test(sample.set(x, y))) return true;
      continue;
    }
    for (const j of indicesFromMiddle(heightIterations)) {
      // Each sample starts from the one before.
      const offset = (j / heightIterations) * heightDistance - heightDistance / 2;
      x += offset * directionX;
      y += offset * directionY;
      if (test(sample.set(x, y))) return true;
    }
  }
  return false;
}

/** Yields the numbers up to `count`, starting in the middle: 4, 5, 3, 6, 2, 7, 1 for 7. */
function* indicesFromMiddle(count: number): Generator<number> {
  let low = Math.ceil(count / 2);
  let high = Math.floor(count / 2) + 1;
  let at = low;
  while (low >= 0 && high <= count) {
    yield at;
    at = at === low ? ++high : --low;
  }
}

/** Fills in defaults, and clamps values to at least 0. */
function withDefaults<Config extends Record<string, number>>(
  config: Partial<Config>,
  defaults: Config,
): Config {
  const entries = Object.entries(defaults).map(([field, value]) => [
    field,
    Math.max(0, config[field] ?? value),
  ]);
  return Object.fromEntries(entries);
}
