/*
 * Builds comic book signs and bubbles as flat outlines that are given depth and a dark rim. Most
 * signs are two layers on a common pivot: a backdrop of bursts or clouds that pulses gently, and a
 * word that punches forward. Outlines are computed from angles or drawn as paths, and the helper
 * for specs gives them all the same view and a loop of two seconds unless overridden.
 */
import { hash } from '../../places/build/noise';
import { blob, lump } from '../kit/blob';
import { along, cos, cycle, sin, times, type V2 } from '../kit/math';
import { bump, hop, hover, type Item, joint, type Motion, ORIGIN, pulse, rock, wave } from '../kit/motion';
import { BOLT, letters, type Outline, path, place, rounded } from '../kit/outlines';
import { C, type Paint } from '../kit/palette';
import { slab } from '../kit/relief';
import { join } from '../kit/Shape';
import { ball, egg } from '../kit/solids';
import type { ModelSpec, ModelSpecs } from './ModelSpec';

/** A raised shape with a dark rim. */
const inked = (outline: Outline, paint: Paint, depth = 0.16, rim = 0.04) =>
  join(
    slab(outline, depth, 0.015, 0, 1).paint(paint),
    slab(outline, depth * 0.7, 0.015, rim, 1).paint(C.ink),
  );

/** A word on the front and on the back of a sign. */
const word = (text: string, height: number, paint: Paint, tilt: number) =>
  inked(letters(text, height), paint).turnZ(tilt).at(0, 0, 0.17).bothSides();

/**
 * Points alternate between tips at even indices and notches at 0.64, clockwise from the top. The
 * hash varies the tips by the seed, so a burst looks the same on each run. With 13 spikes there
 * are 26 points, about 13.8 degrees apart.
 */
const burst = (spikes: number, width: number, height: number, seed: number): Outline => [
  times(spikes * 2, (i): V2 => {
    const radius = i % 2 ? 0.64 : 0.85 + 0.25 * hash(seed, i);
    return [width * radius * sin((180 * i) / spikes), height * radius * cos((180 * i) / spikes)];
  }),
];

/**
 * Six points make a lobe, because the absolute sine of i * 30 returns to zero at every sixth. The
 * radius goes from 0.82 in a crease to 1 at the crest, three points on.
 */
const cloud = (lobes: number, width: number, height: number): Outline => [
  times(lobes * 6, (i): V2 => {
    const radius = 0.82 + 0.18 * Math.abs(sin(i * 30)) ** 0.8;
    return [width * radius * sin((60 * i) / lobes), height * radius * cos((60 * i) / lobes)];
  }),
];

/**
 * The shrink starts at 0.22, before the growth ends at 0.3, so the punch runs into its recoil
 * without a stop.
 */
const punch: Motion = (t) => ({
  scale: 1 + 0.16 * bump(t, 0.05, 0.3) - 0.05 * bump(t, 0.22, 0.5),
  turn: [0, 0, 5 * bump(t, 0.05, 0.5) * wave(t, 4)],
});

const sign = (back: Item, front: Item) => [joint(ORIGIN, pulse(0.04, 2), back), joint(ORIGIN, punch, front)];

function thought() {
  // Puffs sit every 45 degrees on an ellipse, alternately 0.3 and 0.36 wide, and melt into the
  // central lump.
  const puffs = times(8, (i) =>
    lump([0.72 * sin(i * 45 + 10), 0.42 * cos(i * 45 + 10), 0], 0.3 + 0.06 * (i % 2), 0.3, 0.24),
  );
  // Each dot starts 0.15 after the one to its left, and the last lands at 0.8, before the loop
  // restarts. The half depth of 0.44 lets the dots show on both sides of the bubble.
  const dots = times(3, (i) => {
    const x = (i - 1) * 0.34;
    return joint(
      [x, 0, 0],
      (t) => ({ move: [0, 0.12 * bump(t, 0.1 + i * 0.15, 0.5 + i * 0.15), 0] }),
      egg(0.125, 0.125, 0.44).at(x, 0).paint(C.blue),
    );
  });
  return [
    joint(ORIGIN, hover(0.03, 5), blob(0.06, 34, lump(ORIGIN, 0.85, 0.55, 0.3), puffs).paint(C.snow), dots),
    join(ball(0.17).at(-0.6, -0.92), ball(0.1).at(-0.85, -1.2)).paint(C.snow),
  ];
}

/**
 * Offsets and sizes grow with the index: the letters stand at x = 0, 0.52 and 1.16. The negative
 * phase makes each lag behind the smaller one before it.
 */
const snores = () =>
  [C.sky, '#7d9bff', C.purple].map((paint, i) => {
    const [x, y] = [i * 0.46 + i * i * 0.06, i * 0.4 + i * i * 0.08];
    const drift: Motion = (t) => ({
      move: [0, 0.07 * wave(t, 1, -i * 0.2), 0],
      turn: [0, 0, 8 * wave(t, 1, -i * 0.2)],
    });
    return joint([x, y, 0], drift, inked(letters('Z', 0.5 + i * 0.24), paint, 0.22).at(x, y, i * -0.05));
  });

function curse() {
  const bubble = rounded(path('M-1.2 .58 1.2 .66 1.12 -.52 -.15 -.52 -.8 -1.1 -.6 -.52 -1.14 -.52'), 0.2);
  // Neighbours differ in depth by 0.02, so that their faces do not share a plane where they come
  // close.
  const signs = [...'#@$!'].map((text, i) =>
    inked(letters(text, i === 1 ? 0.56 : 0.7), cycle([C.yellow, C.white, C.lime, C.sky], i), 0.14, 0.03)
      .turnZ(i % 2 ? -8 : 8)
      .at(cycle([-0.8, -0.14, 0.48, 0.88], i), 0.04, 0.13 + (i % 2) * 0.02),
  );
  const shake: Motion = (t) => ({ turn: [0, 0, 4 * wave(t, 6) * bump(t, 0, 0.7)] });
  return joint([-0.7, -1, 0], shake, inked(bubble, C.red, 0.2, 0.05), join(signs).bothSides());
}

const comic = (size: number, build: () => Item): ModelSpec => ({
  size,
  seconds: 2,
  build,
  view: { azimuth: 12, elevation: 6 },
});

/**
 * The question mark's bubble is an arc of 332 degrees from 222, and its gap at the lower left is
 * closed through the tail's tip at (-0.7, -1.1).
 */
export const comics: ModelSpecs = {
  Boom: comic(0.9, () =>
    sign(
      [inked(burst(13, 1.45, 1.15, 2), C.red, 0.1), inked(cloud(9, 1.05, 0.72), C.orange, 0.22, 0.03)],
      word('BOOM', 0.68, C.yellow, 8),
    ),
  ),
  Exclamation: comic(0.7, () =>
    joint([0, -1, 0], hop(0.2), inked(burst(10, 0.85, 1.05, 5), C.yellow), word('!', 1.3, C.red, 0)),
  ),
  Pow: comic(0.85, () =>
    sign(
      [inked(burst(9, 1.35, 1.15, 7), C.blue, 0.1), inked(burst(11, 1.08, 0.85, 3), C.yellow, 0.22, 0.02)],
      word('POW!', 0.7, C.red, -8),
    ),
  ),
  Questionmark: comic(0.7, () =>
    joint(
      [-0.4, -1, 0],
      rock(7),
      inked(
        [[...along(26, (t): V2 => [0.85 * sin(222 + t * 332), 0.85 * cos(222 + t * 332)]), [-0.7, -1.1]]],
        C.purple,
      ),
      word('?', 1.2, C.white, 0),
    ),
  ),
  Thought: comic(0.85, thought),
  Zap: comic(0.85, () =>
    sign(
      [inked(burst(12, 1.25, 0.95, 11), C.teal, 0.1), inked(place(BOLT, 0, 0, 1.25, -14), C.yellow, 0.22)],
      word('ZAP!', 0.66, C.white, 10),
    ),
  ),
  ZZZ: { ...comic(0.7, snores), seconds: 4 },
  Curse: comic(0.8, curse),
};
