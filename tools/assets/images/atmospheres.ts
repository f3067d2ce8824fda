import { type AtmosphericSpec, AtmosphericSpecs } from '../../../src/editor/atmospherics/AtmosphericSpecs';
import {
  type ColorStop,
  findHorizonColor,
  GradientTextureGenerator,
} from '../../../src/editor/atmospherics/GradientTextureGenerator';
import { mix, smoothstep } from '../../places/build/noise';
import { type Assets, svgFile } from '../Asset';
import { raster } from '../output/encode';

const ROWS = 1024;

/** "default" has no stops: it shows the space's own sky, and this one where the space has none. */
const NEUTRAL_SKY: ColorStop[] = [
  { yPos: 0.1, r: 126, g: 154, b: 190 },
  { yPos: 0.5, r: 222, g: 227, b: 232 },
];

/** Returns the sky's colour from the zenith (0) to the nadir (1). At the horizon it meets the ground's fog. */
function sky({ skyColorPoints }: AtmosphericSpec): (y: number) => number[] {
  const stops = skyColorPoints.length ? skyColorPoints : NEUTRAL_SKY;
  const rows = GradientTextureGenerator.createImageBuffer(stops, 1, ROWS);
  const horizon = findHorizonColor(stops).toArray();
  return (y) =>
    horizon.map((fog, channel) =>
      mix(rows[Math.floor(y * ROWS) * 4 + channel] as number, fog * 255, smoothstep(0.47, 0.497, y)),
    );
}

/** The sky above the ground as it fades into the fog. */
function thumbnail(spec: AtmosphericSpec): Buffer {
  const colorAt = sky(spec);
  const ground = spec.groundColor.toArray();
  const horizon = 0.68;
  return raster(144, 144, 'png', (_, y) =>
    y < horizon
      ? colorAt(mix(0.1, 0.5, y / horizon))
      : colorAt(0.5).map((fog, channel) =>
          mix(fog, 255 * (ground[channel] as number), smoothstep(horizon - 0.03, horizon + 0.12, y)),
        ),
  );
}

export const atmospheres: Assets = {
  ...Object.fromEntries(
    AtmosphericSpecs.flatMap((spec) => {
      const colorAt = sky(spec);
      return [
        [`atmosphere/${spec.key}.jpg`, () => raster(16, ROWS, 'jpg', (_, y) => colorAt(y))],
        [`atmosphere/${spec.key}_thumb.png`, () => thumbnail(spec)],
      ];
    }),
  ),
  'atmosphere/default_thumb.png': svgFile(
    144,
    144,
    `<rect width="24" height="24" fill="#4a5068"/><circle cx="15.5" cy="8.5" r="2" fill="#fff"/>
    <path d="M4.5 17l5-7 3.6 5 2-2.4 4.4 4.4z" fill="#fff" stroke="#fff" stroke-linejoin="round"/>`,
    '0 0 24 24',
  ),
};
