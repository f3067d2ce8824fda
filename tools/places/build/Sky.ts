import { clamp, clouds, mix, smooth } from './noise';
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
  if (y < 0) return blend(sky.horizon, sky.ground, smooth(0, 0.25, -y));
  const open = blend(sky.horizon, sky.top, y ** 0.55);
  const near = clamp(x * sky.sun[0] + y * sky.sun[1] + z * sky.sun[2]);
  const glow = 0.12 * near ** 6 + 0.25 * near ** 60;
  return [
    open[0] + glow * sky.sunlight[0],
    open[1] + glow * sky.sunlight[1],
    open[2] + glow * sky.sunlight[2],
  ];
}

/** The visible sky, with clouds that thin out upwards and brighten towards the sun. */
export function skyPicture(sky: SkyColours, x: number, y: number, z: number): Colour {
  const open = skyLight(sky, x, y, z);
  if (y <= 0.01) return open;
  const far = 1.6 / (y + 0.18);
  const [u, v] = [x * far + 5.3, z * far + 2.1];
  const shape = clouds(u, v, 7, 6) + 0.35 * (clouds(u * 3.1, v * 3.1, 11, 4) - 0.5);
  const cover = smooth(0.72 - sky.clouds * 0.45, 0.95 - sky.clouds * 0.4, shape) * smooth(0.01, 0.16, y);
  const near = clamp(x * sky.sun[0] + y * sky.sun[1] + z * sky.sun[2]);
  const lit = scale(sky.cloud, mix(0.85, 1.5, near ** 5) * mix(1.08, 0.82, cover * shape));
  return blend(open, lit, cover * 0.9);
}
