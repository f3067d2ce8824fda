import { createRandom, smoothstep } from '../places/build/noise';
import type { Assets } from './Asset';
import { mp3, SAMPLE_RATE } from './output/encode';

/** White noise through a band-pass filter whose centre frequency is given per sample. */
function bandNoise(seed: number): (hertz: number) => number {
  const random = createRandom(seed);
  let [low, band] = [0, 0];
  return (hertz) => {
    const rate = 2 * Math.sin((Math.PI * hertz) / SAMPLE_RATE);
    low += rate * band;
    band += rate * (random.between(-1, 1) - low - 0.6 * band);
    return band;
  };
}

const BELL_PARTIALS = [
  [1, 1],
  [2, 0.35],
  [3.01, 0.15],
  [4.2, 0.07],
] as const;

function bell(time: number, hertz: number): number {
  if (time < 0) return 0;
  const partials = BELL_PARTIALS.map(
    ([ratio, level]) =>
      level * Math.exp(-time * (3 + 2 * ratio)) * Math.sin(2 * Math.PI * hertz * ratio * time),
  );
  return smoothstep(0, 0.004, time) * partials.reduce((sum, partial) => sum + partial);
}

export const sounds: Assets = {
  'basketball/sounds/Toss.mp3': () => {
    const air = bandNoise(1);
    return mp3(
      0.4,
      (t) =>
        air(450 + 1500 * smoothstep(0, 0.14, t) * smoothstep(0.45, 0.14, t)) *
        smoothstep(0, 0.09, t) *
        smoothstep(0.38, 0.09, t) ** 2,
    );
  },
  'basketball/sounds/Score.mp3': () => {
    const net = bandNoise(2);
    return mp3(1.2, (t) => {
      const swish =
        net(4200 - 2200 * smoothstep(0, 0.25, t)) * smoothstep(0, 0.03, t) * smoothstep(0.3, 0.03, t) ** 2;
      return (0.7 * swish + 0.5 * bell(t - 0.12, 988) + 0.6 * bell(t - 0.25, 1319)) * smoothstep(1.2, 1, t);
    });
  },
};
