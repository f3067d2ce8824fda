/*
 * Makes small furnishings for the scenes: a cushion as one bulging sheet, and a row of books as a
 * single flat quad. The books have no geometry of their own; `spines` lays them out once and
 * returns a surface that looks up the book at each point. The same seed gives the same row.
 */
import type { Model, Point } from '../build/Model';
import { cloth } from '../build/materials';
import { hash } from '../build/noise';
import { colour, procedural, type Surface, scale } from '../build/Surface';

/**
 * Is 1 in the middle and 0 along the edges; at u = v = 0.25 it gives 0.75. The clamp keeps
 * rounding from putting a negative number under the root.
 */
const swell = (u: number, v: number) => Math.sqrt(Math.max(0, 16 * u * (1 - u) * v * (1 - v)));

/** A cushion centred on `at`. `lean` tilts it backwards, in radians. */
export function cushion(
  model: Model,
  hex: string,
  at: Point,
  w: number,
  d: number,
  thickness = 0.07,
  lean = 0,
): void {
  const [cos, sin] = [Math.cos(lean), Math.sin(lean)];
  model.sheet(
    cloth(hex),
    [w, d],
    [6, 6],
    (u, v) => {
      // The constant lifts even the flat edges slightly off the seat.
      const up = 0.012 + thickness * swell(u, v);
      const along = (v - 0.5) * d;
      return [at[0] + (u - 0.5) * w, at[1] + along * sin + up * cos, at[2] - along * cos + up * sin];
    },
    { density: 1.3 },
  );
}

const SPINES = [
  '#8c3b2e',
  '#2f4a5c',
  '#c79a4b',
  '#4c6a4a',
  '#d9cbb0',
  '#6b3f52',
  '#20323a',
  '#b5623a',
  '#7f8f8a',
  '#3c2f2a',
];

/** The spines of a row of books, `length` metres long, each with its own height, colour and band. */
function spines(length: number, height: number, seed: number): Surface {
  const books: { to: number; tone: ReturnType<typeof colour>; top: number; band: number }[] = [];
  // `to` is each book's right edge, a running sum. The last book may pass `length`; the quad
  // simply cuts it off.
  for (let to = 0, i = 0; to < length; i++) {
    to += 0.018 + 0.034 * hash(i, seed, 1) ** 2;
    // Some books drop the two lowest bits of their index, so neighbours can share a colour like a
    // set: 5 and 6 both become 1.
    const tone = colour(
      SPINES[Math.floor(hash(i >> (hash(i, seed, 8) < 0.3 ? 2 : 0), seed, 2) * SPINES.length)] as string,
    );
    books.push({
      to,
      tone: scale(tone, 0.75 + 0.5 * hash(i, seed, 3)),
      top: height * (0.72 + 0.26 * hash(i, seed, 4)),
      band: hash(i, seed, 5),
    });
  }
  const gold = colour('#d8b46a');
  const dark = colour('#1a130e');
  return procedural([0.13, 0.09, 0.06], (x, y) => {
    // Past the last book the index is -1 and the lookup finds nothing, which gives the same dark
    // as the space above a book.
    const at = books.findIndex((book) => x < book.to);
    const book = books[at];
    if (!book || y > book.top) return dark;
    const from = at > 0 ? (books[at - 1] as typeof book).to : 0;
    const t = (x - from) / (book.to - from);
    // Darkens the spine from 1.1 in the middle to 0.35 at its edges, so the flat quad looks
    // rounded.
    const round = 0.35 + 0.75 * Math.sqrt(Math.max(0, 4 * t * (1 - t)));
    const relativeY = y / book.top;
    const lettered =
      Math.abs(relativeY - 0.7) < 0.09 && t > 0.3 && t < 0.7 && hash(Math.floor(y * 260), at, seed) < 0.6;
    const ruled = Math.abs(relativeY - 0.86) < 0.008 || Math.abs(relativeY - 0.14) < 0.008;
    const tone = book.band > 0.3 && (lettered || ruled) ? gold : book.tone;
    return scale(tone, round * (y > book.top - 0.004 ? 1.3 : 1));
  });
}

/** A row of books on a shelf. `at` is its lower left corner, seen from +z. */
export function books(model: Model, at: Point, length: number, height: number, seed: number): void {
  const surface = spines(length, height, seed);
  model.quad(surface, at, [length, 0, 0], [0, height, 0], { offset: [0, 0], density: 1.4 });
}
