import { clamp, fbm, mix, smoothstep } from './noise';
import { blend, type Colour, scale } from './Surface';

export interface SkyColours {
  top: Colour;
  horizon: Colour;
  ground: Colour;
  cloud: Colour;
  /** Cloud cover, 0..1. */
  clouds: number;
  /** The direction to the sun, and its irradiance on a surface that faces it. */
  sun: readonly [number, number, number];
  sunlight: Colour;
}

/** The clear sky's radiance from a direction (unit vector), without the sun's disc. */
export function skyLight(sky: SkyColours, x: number, y: number, z: number): Colour {
  if (y < 0) return blend(sky.horizon, sky.ground, smoothstep(0, 0.25, -y));
  const clear = blend(sky.horizon, sky.top, y ** 0.55);
  const sunAlignment = clamp(x * sky.sun[0] + y * sky.sun[1] + z * sky.sun[2]);
  const glow = 0.12 * sunAlignment ** 6 + 0.25 * sunAlignment ** 60;
  return [
    clear[0] + glow * sky.sunlight[0],
    clear[1] + glow * sky.sunlight[1],
    clear[2] + glow * sky.sunlight[2],
  ];
}

/** The visible sky, with clouds that thin out upwards and brighten towards the sun. */
export function skyColour(sky: SkyColours, x: number, y: number, z: number): Colour {
  const clear = skyLight(sky, x, y, z);
  if (y <= 0.01) return clear;
  const distance = 1.6 / (y + 0.18);
  const [u, v] = [x * distance + 5.3, z * distance + 2.1];
  const shape = fbm(u, v, 7, 6) + 0.35 * (fbm(u * 3.1, v * 3.1, 11, 4) - 0.5);
  const cover =
    smoothstep(0.72 - sky.clouds * 0.45, 0.95 - sky.clouds * 0.4, shape) * smoothstep(0.01, 0.16, y);
  const sunAlignment = clamp(x * sky.sun[0] + y * sky.sun[1] + z * sky.sun[2]);
  const lit = scale(sky.cloud, mix(0.85, 1.5, sunAlignment ** 5) * mix(1.08, 0.82, cover * shape));
  return blend(clear, lit, cover * 0.9);
}
