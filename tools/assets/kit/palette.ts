/*
 * Names colours as hex strings and mixes them. Blending builds new three.js colours from both
 * ends, so neither argument is changed.
 */
import { Color } from 'three';

/** The paints that all models share. */
export const C = {
  white: '#fbf7ef',
  snow: '#f2f8ff',
  cream: '#f7e3bb',
  ink: '#23203a',
  slate: '#4a5068',
  stone: '#9a9ca8',
  silver: '#d5dae3',
  red: '#e8332f',
  wine: '#9c1c33',
  coral: '#ff7059',
  orange: '#ff8a1f',
  yellow: '#ffcf2e',
  gold: '#ffca45',
  lime: '#9bd13c',
  green: '#43a843',
  pine: '#1c7350',
  mint: '#7fdcc0',
  teal: '#14a9a6',
  sky: '#5cc4ff',
  blue: '#2f73ea',
  navy: '#263a82',
  purple: '#8b5ef4',
  pink: '#ff78a6',
  blush: '#ffb9cb',
  tan: '#dca462',
  wood: '#b06f38',
  brown: '#754323',
} as const;

/**
 * `blend` takes both forms because the `Color` constructor parses a string and copies another
 * `Color`.
 */
export type Paint = string | Color;

/** Blends two paints; `t` is clamped to 0..1. */
export const blend = (from: Paint, to: Paint, t: number) =>
  new Color(from).lerp(new Color(to), Math.min(1, Math.max(0, t)));
