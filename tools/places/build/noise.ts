/** Hashes integers to a uniform value in 0..1. */
export function hash(a: number, b = 0, c = 0): number {
  let h = Math.imul(a | 0, 374761393) ^ Math.imul(b | 0, 668265263) ^ Math.imul(c | 0, 1274126177);
  h = Math.imul(h ^ (h >>> 13), 1274126177);
  h = Math.imul(h ^ (h >>> 15), 2246822519);
  return ((h ^ (h >>> 16)) >>> 0) / 4294967296;
}

/** A seeded random number generator. */
export function createRandom(seed: number) {
  let step = 0;
  const next = () => hash(seed, step++);
  return {
    next,
    between: (low: number, high: number) => low + (high - low) * next(),
    pick: <T>(list: readonly T[]): T => list[Math.floor(next() * list.length)] as T,
  };
}

const ease = (t: number) => t * t * t * (t * (t * 6 - 15) + 10);
const wrap = (n: number, period: number) => (period ? ((n % period) + period) % period : n);

/** Smooth value noise around 0.5. With a period it repeats after that many cells, which makes it tileable. */
export function noise(x: number, y: number, seed = 0, period = 0, periodY = period): number {
  const x0 = Math.floor(x);
  const y0 = Math.floor(y);
  const u = ease(x - x0);
  const v = ease(y - y0);
  const left = wrap(x0, period);
  const right = wrap(x0 + 1, period);
  const low = wrap(y0, periodY);
  const high = wrap(y0 + 1, periodY);
  const a = hash(left, low, seed);
  const b = hash(right, low, seed);
  const c = hash(left, high, seed);
  const d = hash(right, high, seed);
  return a + (b - a) * u + (c - a) * v + (a - b - c + d) * u * v;
}

/** Fractal Brownian motion: several octaves of noise, 0..1. */
export function fbm(x: number, y: number, seed = 0, octaves = 4, period = 0, periodY = period): number {
  let sum = 0;
  let amplitude = 0.5;
  let frequency = 1;
  for (let i = 0; i < octaves; i++) {
    sum +=
      amplitude * noise(x * frequency, y * frequency, seed + i * 17, period * frequency, periodY * frequency);
    amplitude /= 2;
    frequency *= 2;
  }
  return sum / (1 - amplitude * 2);
}

export const clamp = (x: number, low = 0, high = 1) => Math.max(low, Math.min(high, x));
export const mix = (a: number, b: number, t: number) => a + (b - a) * t;
export const smoothstep = (from: number, to: number, x: number) => {
  const t = clamp((x - from) / (to - from));
  return t * t * (3 - 2 * t);
};
