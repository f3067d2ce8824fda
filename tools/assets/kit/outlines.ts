/*
 * Makes and edits flat outlines as plain lists of points, from SVG path data, simple formulas or
 * font glyphs. `path` is the common entry: the rectangle, the heart, the bolt, pen strokes and
 * letters all start as path text and come out as contours. The helpers return new arrays and leave
 * their input alone. Contours close implicitly from last point to first, and holes follow from
 * nesting, not from winding direction, as the even-odd use of `contains` in the cushion code
 * expects.
 */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import { CubicBezierCurve, QuadraticBezierCurve, Vector2 } from 'three';
import { cos, cycle, sin, times, type V2 } from './math';
import { fillet } from './solids';

/** Closed contours with y up. A contour inside another one is a hole. */
export type Outline = V2[][];

/** Flattens SVG path data. Supports the absolute commands M, L, Q and C. */
export function path(data: string, steps = 6): Outline {
  const contours: V2[][] = [];
  // A `Z` ends the text of a command and is otherwise skipped, because contours close by
  // themselves.
  for (const [, command, text = ''] of data.matchAll(/([MLQC])([^MLQCZ]*)/g)) {
    // Reads compact forms such as `-.9`, but no exponents.
    const numbers = (text.match(/-?\d*\.?\d+/g) ?? []).map(Number);
    const points = times(numbers.length / 2, (i) => new Vector2(numbers[i * 2], numbers[i * 2 + 1]));
    if (command === 'M') contours.push([]);
    // The contour opened last. The data must therefore begin with `M`.
    const contour = cycle(contours, -1);
    const take = () => points.shift() as Vector2;
    // Repeats the command while points remain, so an `M` followed by four pairs draws a whole
    // square. Q uses up two points per round and C three.
    while (points.length) {
      const from = new Vector2(...(contour.at(-1) ?? [0, 0]));
      let next = command === 'M' || command === 'L' ? [take()] : [];
      // The first sample is dropped since it equals the point already in the contour. At 6 steps a
      // Q adds 6 points and a C adds 8.
      if (command === 'Q') next = new QuadraticBezierCurve(from, take(), take()).getPoints(steps).slice(1);
      if (command === 'C')
        next = new CubicBezierCurve(from, take(), take(), take()).getPoints(steps + 2).slice(1);
      contour.push(...next.map(({ x, y }): V2 => [x, y]));
    }
  }
  return contours;
}

const mapOutline = (outline: Outline, move: (x: number, y: number) => V2): Outline =>
  outline.map((contour) => contour.map(([x, y]) => move(x, y)));

/** Scales an outline, turns it and moves it to (x, y). */
export const place = (outline: Outline, x: number, y: number, scale = 1, turn = 0) =>
  mapOutline(outline, (u, v) => [
    x + scale * (u * cos(turn) - v * sin(turn)),
    y + scale * (u * sin(turn) + v * cos(turn)),
  ]);

/** The outline and its mirror image across x = 0. */
export const mirrored = (outline: Outline): Outline => [
  ...outline,
  ...mapOutline(outline, (x, y) => [-x, y]),
];

/**
 * Runs counterclockwise from the +x side without repeating the first point.
 */
export const oval = (x: number, y: number, rx: number, ry = rx, sides = 16): Outline => [
  times(sides, (i) => [x + rx * cos((360 * i) / sides), y + ry * sin((360 * i) / sides)]),
];

/** Rounds every corner of straight-edged contours. */
export const rounded = (outline: Outline, radius: number, steps = 3): Outline =>
  outline.map((contour) => fillet(contour, radius, steps, true));

/**
 * (x, y) is the centre. The source square spans -1 to 1, hence the halves; a 4 by 2 rectangle gets
 * a default corner radius of 0.5.
 */
export const rectangle = (
  x: number,
  y: number,
  width: number,
  height: number,
  radius = Math.min(width, height) * 0.25,
) =>
  rounded(
    mapOutline(path('M-1 -1 1 -1 1 1 -1 1'), (u, v) => [x + (u * width) / 2, y + (v * height) / 2]),
    radius,
  );

export const star = (points: number, outer: number, inner: number): Outline => [
  times(points * 2, (i) => {
    // Sine for x and cosine for y put the first tip at the top. Five points give ten corners, 36
    // degrees apart.
    const radius = i % 2 ? inner : outer;
    return [radius * sin((180 * i) / points), radius * cos((180 * i) / points)];
  }),
];

/** About 2 wide, centred. */
export const HEART = path(
  'M0 -.9C.35 -.6 1 -.2 1 .35C1 .95 .25 1.1 0 .52C-.25 1.1 -1 .95 -1 .35C-1 -.2 -.35 -.6 0 -.9',
);
/** 2 high, centred. */
export const BOLT = path('M.1 1 -.62 -.12 -.08 -.12 -.35 -1 .62 .25 .1 .25 .55 1');

/** Open paths drawn with a round pen. */
export function stroke(data: string, width: number): Outline {
  return path(data).map((line) => {
    // Offsets the line to the right of its direction. The way back over the reversed line supplies
    // the other side, so the two halves form one closed contour.
    const side = (points: V2[]) =>
      points.flatMap(([x, y], i) => {
        // The heading runs from the previous to the next point, which averages the direction at a
        // bend; an end point stands in for its absent neighbour.
        const [from, to] = [points[i - 1] ?? [x, y], points[i + 1] ?? [x, y]];
        const heading = (Math.atan2(to[1] - from[1], to[0] - from[0]) * 180) / Math.PI;
        // The last point gets a round cap at -90 to 45 degrees; the first point of the way back
        // adds the corner at 90.
        const angles = i === points.length - 1 ? [-90, -45, 0, 45] : [-90];
        return angles.map(
          (angle): V2 => [x + (width / 2) * cos(heading + angle), y + (width / 2) * sin(heading + angle)],
        );
      });
    return [...side(line), ...side(line.toReversed())];
  });
}

/**
 * ES modules have no `require`; this one loads the font parser and finds the font files inside
 * their packages.
 */
const require = createRequire(import.meta.url);
const { parse } = require('opentype.js') as typeof import('opentype.js');

type MeasuringFont = ReturnType<typeof parse> & { getAdvanceWidth(text: string, size: number): number };

/**
 * In units of a 1000-unit letter size, so 3.5% of it.
 */
const LETTER_SPACING = 35;

export const FONT_FILES = {
  comic: require.resolve('@expo-google-fonts/bangers/400Regular/Bangers_400Regular.ttf'),
  bold: require.resolve('@expo-google-fonts/barlow/800ExtraBold/Barlow_800ExtraBold.ttf'),
  medium: require.resolve('@expo-google-fonts/barlow/500Medium/Barlow_500Medium.ttf'),
};

/** Letters of the given overall height, centred on the origin. */
export function letters(text: string, height: number, font: keyof typeof FONT_FILES = 'comic'): Outline {
  // Copying gives an `ArrayBuffer` that holds exactly the file; the one behind a Node `Buffer` can
  // be a larger shared pool.
  const face = parse(new Uint8Array(readFileSync(FONT_FILES[font])).buffer) as MeasuringFont;
  // Letter by letter: opentype.js cannot apply the comic font's substitutions to a whole word.
  let pen = 0;
  const commands = [...text].flatMap((letter) => {
    const left = pen;
    pen += face.getAdvanceWidth(letter, 1000) + LETTER_SPACING;
    return face.getPath(letter, left, 0, 1000).commands;
  });
  // Flips y, which points down in opentype.js paths. Rounding also keeps exponents out of the
  // text, which `path` could not read.
  const point = (x: number, y: number) => ` ${Math.round(x)} ${-Math.round(y)}`;
  const data = commands.map((c) =>
    c.type === 'Z'
      ? ''
      : c.type +
        ('x1' in c ? point(c.x1, c.y1) : '') +
        ('x2' in c ? point(c.x2, c.y2) : '') +
        point(c.x, c.y),
  );
  const outline = path(data.join(''), 3).map((contour) => simplify(contour, 5));
  // Measures the drawn shapes, not the font's line height, so "ace" and "Ag" both come out exactly
  // `height` tall. Empty text yields an empty outline.
  const [xs, ys] = [0, 1].map((axis) => outline.flat().map((at) => cycle(at, axis))) as [number[], number[]];
  const middle = (values: number[]) => (Math.min(...values) + Math.max(...values)) / 2;
  const scale = height / (Math.max(...ys) - Math.min(...ys));
  return mapOutline(outline, (x, y) => [(x - middle(xs)) * scale, (y - middle(ys)) * scale]);
}

/** Drops points that lie within `tolerance` of the line between their neighbours. */
export function simplify(contour: V2[], tolerance: number): V2[] {
  const kept = [...contour];
  const deviation = (i: number) => {
    const [a, b, c] = [-1, 0, 1].map((step) => new Vector2(...cycle(kept, i + step))) as [
      Vector2,
      Vector2,
      Vector2,
    ];
    // Twice the triangle's area over its base. `sub` changes `b` and `c` in place, so `c.length()`
    // is by then the distance between the neighbours; the fallback covers neighbours that
    // coincide. For (0, 0), (5, 3), (10, 0) this is 30 / 10 = 3.
    return Math.abs(b.sub(a).cross(c.sub(a))) / (c.length() || 1);
  };
  // Removes one point per round, the flattest, and measures again because its neighbours now have
  // new neighbours. A triangle is never reduced further.
  while (kept.length > 3) {
    const deviations = kept.map((_, i) => deviation(i));
    const minDeviation = Math.min(...deviations);
    if (minDeviation > tolerance) break;
    kept.splice(deviations.indexOf(minDeviation), 1);
  }
  return kept;
}

export function contains(contour: V2[], x: number, y: number): boolean {
  let inside = false;
  for (const [i, [ax, ay]] of contour.entries()) {
    const [bx, by] = cycle(contour, i + 1);
    // Counts edges crossed by a ray towards +x. Testing one end with `>` on each side counts a
    // shared corner once and skips level edges, so `by - ay` is never zero here.
    if (ay > y !== by > y && x < ax + ((y - ay) / (by - ay)) * (bx - ax)) inside = !inside;
  }
  return inside;
}
