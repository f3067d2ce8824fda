/*
 * Generates the ground's material maps, a shadow, a crop grid and the textures of a ring game.
 * Maps that vary by pixel are functions from fractional x and y to channels of 0 to 255, passed to
 * the rasteriser when the asset is made; line art is written as SVG. The three ground maps sample
 * the same relief, so their colour, slope and roughness agree.
 */
import { Vector3 } from 'three';
import { fbm, mix, smoothstep } from '../../places/build/noise';
import { type Assets, svgFile } from '../Asset';
import { cos, times } from '../kit/math';
import { raster } from '../output/encode';

const GROUND = 'filter/genericGround_textures/Generic_';

/** Tiles seamlessly. The ground repeats it every 500 m, so it holds broad swells rather than grain. */
const relief = (x: number, y: number) => fbm(x * 16, y * 16, 5, 3, 16);

/**
 * Turns slopes into a unit normal and maps -1 to 1 onto 0 to 255. A flat surface gives 127.5,
 * 127.5, 255.
 */
const normalColor = (dx: number, dy: number) =>
  new Vector3(-dx, -dy, 1)
    .normalize()
    .toArray()
    .map((value) => 127.5 * (value + 1));

/**
 * Seven lines each way, at 32 to 224, make eight cells; the outer border comes from the stroked
 * rectangle.
 */
const CROP_GRID = times(7, (i) => `M${32 * (i + 1)} 0v256M0 ${32 * (i + 1)}h256`).join('');

export const textures: Assets = {
  [`${GROUND}baseColor.png`]: () =>
    raster(256, 256, 'png', (x, y) => times(3, () => 235 + 20 * relief(x, y))),
  // The slope is a difference between samples 0.004 to either side, about one pixel of 256. At the
  // borders these fall outside 0 to 1, so the relief has to repeat there or a seam would show.
  [`${GROUND}normal.png`]: () =>
    raster(256, 256, 'png', (x, y) =>
      normalColor(
        0.3 * (relief(x + 0.004, y) - relief(x - 0.004, y)),
        0.3 * (relief(x, y + 0.004) - relief(x, y - 0.004)),
      ),
    ),
  // Red is occlusion, with 255 for none, green is roughness and blue is metalness, here 0.
  [`${GROUND}occlusionRoughnessMetallic.png`]: () =>
    raster(256, 256, 'png', (x, y) => [255, 225 + 30 * relief(x, y), 0]),

  'v2/graffiti/shadow2.png': svgFile(
    128,
    128,
    `<radialGradient id="g">${times(9, (i) => `<stop offset="${i / 8}" stop-opacity="${0.55 * smoothstep(8, 1, i)}"/>`).join('')}</radialGradient>
    <circle cx="64" cy="64" r="63" fill="url(#g)"/>`,
  ),
  'mesh-crop/box/meshCropFace-256.png': svgFile(
    256,
    256,
    `<radialGradient id="g" r=".72"><stop offset=".3" stop-color="#fff" stop-opacity="0"/><stop offset="1" stop-color="#fff" stop-opacity=".6"/></radialGradient>
    <rect width="256" height="256" fill="url(#g)" stroke="#fff" stroke-width="5"/>
    <path d="${CROP_GRID}" stroke="#fff" stroke-opacity=".55" stroke-width="1.2"/>`,
  ),

  'prototyping/brisko/checks.jpg': () =>
    raster(128, 128, 'jpg', (x, y) => (x < 0.5 === y < 0.5 ? [250, 247, 240] : [35, 32, 58])),
  // Level bands: the game shows only a fraction of the width around a ring.
  'prototyping/brisko/color.jpg': () =>
    raster(64, 256, 'jpg', (_, y) => {
      // Measuring from the middle mirrors the bands. Up to 0.085 the colour is near white, then
      // pink until about 0.24 and purple beyond 0.26; y = 0.3 is 0.2 away, hence pink. The narrow
      // gaps between the limits soften the edges.
      const fromMiddle = Math.abs(y - 0.5);
      const stripe = smoothstep(0.1, 0.085, fromMiddle);
      return (
        [
          [255, 139],
          [120, 94],
          [166, 244],
        ] as const
      ).map(([pink, purple]) => mix(mix(pink, purple, smoothstep(0.24, 0.26, fromMiddle)), 250, stripe));
    }),
  'prototyping/brisko/normal.jpg': () =>
    raster(64, 256, 'jpg', (_, y) => normalColor(0, 0.35 * cos(y * 1440 + 90) ** 5)),
  'prototyping/brisko/icon_trophy.png': svgFile(
    180,
    180,
    `<linearGradient id="g" x2="1"><stop stop-color="#ffe070"/><stop offset="1" stop-color="#ffa41f"/></linearGradient>
    <path d="M17 12H7c0 11 4 16 12 18M43 12h10c0 11-4 16-12 18" fill="none" stroke="#f2a01c" stroke-width="4" stroke-linejoin="round"/>
    <path d="M26 35h8c0 6 2 9 6 11H20c4-2 6-5 6-11z" fill="#f2a01c"/>
    <path d="M15 6h30v13c0 11-6 19-15 19s-15-8-15-19z" fill="url(#g)"/><rect x="13" y="4" width="34" height="5" rx="2.5" fill="#ffe070"/>
    <path d="M30 14l2.4 5 5.4.8-3.9 3.8.9 5.4-4.8-2.6-4.8 2.6.9-5.4-3.9-3.8 5.4-.8z" fill="#fffaf0"/>
    <rect x="15" y="45" width="30" height="11" rx="3" fill="#8b5ef4"/><rect x="23" y="48.5" width="14" height="4" rx="2" fill="#ffe070"/>`,
    '0 0 60 60',
  ),
};
