import type { Flat, Model, Point } from '../build/Model';
import type { Surface } from '../build/Surface';

/** The outline of an arched opening, starting at its lower left corner. */
export function arch(x: number, width: number, height: number, y = 0): Flat[] {
  const radius = width / 2;
  const head: Flat[] = Array.from({ length: 21 }, (_, i) => {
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
  deep: number,
) {
  const radius = width / 2;
  const straight = height - radius;
  const [x, y, z] = at;
  model.quad(surface, [x, y, z], [0, 0, -deep], [0, straight, 0]);
  model.quad(surface, [x + width, y, z - deep], [0, 0, deep], [0, straight, 0]);
  model.sheet(surface, [deep, Math.PI * radius], [1, 20], (u, v) => [
    x + radius - radius * Math.cos(Math.PI * v),
    y + straight + radius * Math.sin(Math.PI * v),
    z - deep * u,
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
  proud = 0.035,
): void {
  const radius = width / 2;
  const [x, y, z] = [at[0] + radius, at[1] + height - radius, at[2]];
  const ring = (r: number, angle: number, out: number): Point => [
    x + r * Math.cos(angle),
    y + r * Math.sin(angle),
    z + out,
  ];
  const turn = (v: number) => Math.PI * (1 - v);
  const look = { wear: 0.15, turn: true };
  model.sheet(
    surface,
    [band, Math.PI * radius],
    [1, 20],
    (u, v) => ring(radius + band * (1 - u), turn(v), proud),
    look,
  );
  model.sheet(
    surface,
    [proud, Math.PI * radius],
    [1, 20],
    (u, v) => ring(radius + band, turn(v), proud * u),
    look,
  );
  model.sheet(
    surface,
    [proud, Math.PI * radius],
    [1, 20],
    (u, v) => ring(radius, turn(v), proud * (1 - u)),
    look,
  );
}

/** A multi-pane window in an opening of a wall that faces +z. `at` is the opening's lower left corner. */
export function panes(
  model: Model,
  bars: Surface,
  sides: Surface,
  at: Point,
  size: Flat,
  grid: Flat,
  deep = 0.22,
  bar = 0.035,
): void {
  const [x, y, z] = at;
  const [w, h] = size;
  model.quad(sides, [x, y, z], [0, 0, -deep], [0, h, 0]);
  model.quad(sides, [x + w, y, z - deep], [0, 0, deep], [0, h, 0]);
  model.quad(sides, [x, y + h, z], [0, 0, -deep], [w, 0, 0]);
  model.quad(sides, [x, y, z], [w, 0, 0], [0, 0, -deep]);
  const back = z - deep * 0.7;
  for (let i = 0; i <= grid[0]; i++) {
    const thick = i === 0 || i === grid[0] ? bar * 1.6 : bar;
    model.box(bars, [x + (w * i) / grid[0], y, back], [thick, h, bar], { soft: true }, 'lrf');
  }
  for (let i = 0; i <= grid[1]; i++) {
    const thick = i === 0 || i === grid[1] ? bar * 1.6 : bar;
    model.box(
      bars,
      [x + w / 2, y + (h * i) / grid[1] - thick / 2, back - 0.002],
      [w, thick, bar],
      { soft: true },
      'ftu',
    );
  }
}
