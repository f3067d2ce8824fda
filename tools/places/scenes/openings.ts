import type { Model, Point, Point2 } from '../build/Model';
import type { Surface } from '../build/Surface';

/** The outline of an arched opening, starting at its lower left corner. */
export function arch(x: number, width: number, height: number, y = 0): Point2[] {
  const radius = width / 2;
  const head: Point2[] = Array.from({ length: 21 }, (_, i) => {
    const angle = Math.PI * (i / 20);
    return [x + radius + radius * Math.cos(angle), y + height - radius + radius * Math.sin(angle)];
  });
  return [[x, y], [x + width, y], ...head];
}

/** The inner faces of an arched opening in a wall that faces +z and is `depth` metres thick. */
export function reveal(
  model: Model,
  surface: Surface,
  at: Point,
  width: number,
  height: number,
  depth: number,
) {
  const radius = width / 2;
  const straight = height - radius;
  const [x, y, z] = at;
  model.quad(surface, [x, y, z], [0, 0, -depth], [0, straight, 0]);
  model.quad(surface, [x + width, y, z - depth], [0, 0, depth], [0, straight, 0]);
  model.sheet(surface, [depth, Math.PI * radius], [1, 20], (u, v) => [
    x + radius - radius * Math.cos(Math.PI * v),
    y + straight + radius * Math.sin(Math.PI * v),
    z - depth * u,
  ]);
}

/** A raised band of stone around an arched opening in a wall that faces +z. */
export function archivolt(
  model: Model,
  surface: Surface,
  at: Point,
  width: number,
  height: number,
  band: number,
  relief = 0.035,
): void {
  const radius = width / 2;
  const [x, y, z] = [at[0] + radius, at[1] + height - radius, at[2]];
  const ring = (r: number, angle: number, out: number): Point => [
    x + r * Math.cos(angle),
    y + r * Math.sin(angle),
    z + out,
  ];
  const angleAt = (v: number) => Math.PI * (1 - v);
  const options = { wear: 0.15, rotateGrain: true };
  model.sheet(
    surface,
    [band, Math.PI * radius],
    [1, 20],
    (u, v) => ring(radius + band * (1 - u), angleAt(v), relief),
    options,
  );
  model.sheet(
    surface,
    [relief, Math.PI * radius],
    [1, 20],
    (u, v) => ring(radius + band, angleAt(v), relief * u),
    options,
  );
  model.sheet(
    surface,
    [relief, Math.PI * radius],
    [1, 20],
    (u, v) => ring(radius, angleAt(v), relief * (1 - u)),
    options,
  );
}

/** A multi-pane window in an opening of a wall that faces +z. `at` is the opening's lower left corner. */
export function panes(
  model: Model,
  bars: Surface,
  sides: Surface,
  at: Point,
  size: Point2,
  grid: Point2,
  depth = 0.22,
  bar = 0.035,
): void {
  const [x, y, z] = at;
  const [w, h] = size;
  model.quad(sides, [x, y, z], [0, 0, -depth], [0, h, 0]);
  model.quad(sides, [x + w, y, z - depth], [0, 0, depth], [0, h, 0]);
  model.quad(sides, [x, y + h, z], [0, 0, -depth], [w, 0, 0]);
  model.quad(sides, [x, y, z], [w, 0, 0], [0, 0, -depth]);
  const back = z - depth * 0.7;
  for (let i = 0; i <= grid[0]; i++) {
    const thickness = i === 0 || i === grid[0] ? bar * 1.6 : bar;
    model.box(bars, [x + (w * i) / grid[0], y, back], [thickness, h, bar], { noCollision: true }, 'lrf');
  }
  for (let i = 0; i <= grid[1]; i++) {
    const thickness = i === 0 || i === grid[1] ? bar * 1.6 : bar;
    model.box(
      bars,
      [x + w / 2, y + (h * i) / grid[1] - thickness / 2, back - 0.002],
      [w, thickness, bar],
      { noCollision: true },
      'ftu',
    );
  }
}
