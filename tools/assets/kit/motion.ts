import { smoothstep } from '../../places/build/noise';
import { sin, type V3 } from './math';
import type { Shape } from './Shape';

interface Pose {
  move?: V3;
  /** Degrees, applied about Z, then X, then Y. */
  turn?: V3;
  scale?: number | V3;
  /** One weight per morph target of the joint's shapes. */
  weights?: number[];
}

/** The pose at a point of a clip, from 0 to 1. */
export type Motion = (t: number) => Pose;
export type ClipRole = 'idle' | 'init' | 'end';

/** A node that moves its items around a pivot. The pivot and all shapes are in model space. */
export interface Joint {
  pivot: V3;
  motions: Partial<Record<ClipRole, Motion>>;
  items: Item[];
}

export type Item = Shape | Joint | Item[];

export const joint = (pivot: V3, motion: Motion | Joint['motions'], ...items: Item[]): Joint => ({
  pivot,
  motions: typeof motion === 'function' ? { idle: motion } : motion,
  items,
});

export const ORIGIN: V3 = [0, 0, 0];

/** A sine of `count` periods per clip; `phase` is in periods. */
export const wave = (t: number, count = 1, phase = 0) => sin(360 * (t * count + phase));

/** Rises to 1 and falls back between two points of the clip. */
export const bump = (t: number, from: number, to: number) => sin(180 * smoothstep(from, to, t));

/** Stretches upwards while keeping the volume. */
export const stretch = (amount: number): V3 => [1 - amount / 2, 1 + amount, 1 - amount / 2];

export const hover =
  (height: number, turn = 14): Motion =>
  (t) => ({
    move: [0, height * (1 + wave(t)), 0],
    turn: [0, turn * wave(t, 1, 0.25) - turn / 2, 0],
  });

export const spin =
  (height = 0): Motion =>
  (t) => ({ move: [0, height * (1 + wave(t)), 0], turn: [0, 360 * t, 0] });

export const rock =
  (degrees: number, count = 1): Motion =>
  (t) => ({ turn: [0, 0, degrees * wave(t, count)] });

export const sway =
  (degrees: number, phase = 0): Motion =>
  (t) => ({
    turn: [degrees * 0.5 * wave(t, 2, phase), 0, degrees * wave(t, 1, phase)],
  });

export const pulse =
  (amount: number, count = 1, phase = 0): Motion =>
  (t) => ({ scale: 1 + amount * wave(t, count, phase) });

export const breathe =
  (amount: number, count = 1): Motion =>
  (t) => ({ scale: stretch(amount * wave(t, count)) });

/** Crouches, jumps and lands. */
export const hop =
  (height: number): Motion =>
  (t) => ({
    move: [0, height * bump(t, 0.25, 0.75), 0],
    scale: stretch(0.08 * bump(t, 0.25, 0.6) - 0.14 * (bump(t, 0.05, 0.35) + bump(t, 0.62, 0.9))),
  });
