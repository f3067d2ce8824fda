/*
 * Draws the basketball game's title, ball, buttons and score plates as SVG strings, each rendered
 * to its own PNG. Small template functions return fragments, and the table wraps them with a pixel
 * size and, for the ball, a view box centred on the origin. The gradient ids are reused between
 * images, which works because each image is a separate document.
 */
import { type Assets, svgFile } from '../Asset';
import { C } from '../kit/palette';

/**
 * `plate` unpacks these by position: the face runs from light at the top to dark at the bottom,
 * and edge colours the lip.
 */
type Shades = readonly [light: string, dark: string, edge: string];
const ORANGE: Shades = ['#ff9d33', '#ef6410', '#a63f08'];
const GREEN: Shades = ['#52c45a', '#218f45', '#14602f'];

/** A glossy plate with a dark outline and a lower lip. It may extend beyond the image, to crop a rounded side. */
const plate = ([light, dark, edge]: Shades, x: number, width: number, height: number, radius: number) => `
  <linearGradient id="g" x2="0" y2="1"><stop stop-color="${light}"/><stop offset="1" stop-color="${dark}"/></linearGradient>
  <rect x="${x + 5}" y="5" width="${width - 10}" height="${height - 10}" rx="${radius}" fill="${edge}" stroke="${C.ink}" stroke-width="10"/>
  <rect x="${x + 10}" y="10" width="${width - 20}" height="${height - 36}" rx="${radius - 5}" fill="url(#g)"/>
  <path d="M${x + radius} 27H${x + width - radius}" stroke="#fff" stroke-opacity=".4" stroke-width="10" stroke-linecap="round"/>`;

/**
 * Drawn around the origin, so it needs a centred view box. Only the seams are tilted; the
 * highlight stays outside that group and keeps to the upper left.
 */
const ball = (radius: number) => `
  <radialGradient id="b" cx=".36" cy=".3" r=".8"><stop stop-color="#ffb04d"/><stop offset=".55" stop-color="#f5791b"/><stop offset="1" stop-color="#b8480c"/></radialGradient>
  <g transform="scale(${radius / 100})"><circle r="100" fill="url(#b)"/>
  <g fill="none" stroke="${C.ink}" stroke-width="5" transform="rotate(-18)"><circle r="100"/>
  <path d="M0-100Q16 0 0 100M-100 0Q0 20 100 0M-66-75C-22-35-22 40-66 75M66-75C36-35 36 40 66 75"/></g>
  <path d="M-78-32A84 84 0 0 1-62-57" fill="none" stroke="#fff" stroke-opacity=".55" stroke-width="7" stroke-linecap="round"/></g>`;

/**
 * The layers rely on paint order: a lowered copy for depth, the ink outline, the white outline,
 * then the fill. Strokes straddle the glyph edge, so 34 shows 17 outside and white covers the
 * inner 6.
 */
const title = (dy: number, paint: string) =>
  `<text x="425" y="${196 + dy}" text-anchor="middle" font-family="comic" font-size="186" letter-spacing="5" stroke-linejoin="round" ${paint}>BASKETBALL</text>`;

const CENTRED = '-110 -110 220 220';

/**
 * The score plates are 400 wide on a 320 image. Starting at -80 cuts off the left rounding,
 * starting at 0 the right one.
 */
export const basketballImages: Assets = {
  'basketball/ui/UI_PreGame_Title.png': svgFile(
    870,
    270,
    `<linearGradient id="g" x2="0" y2="1"><stop offset=".3" stop-color="#ffe45c"/><stop offset=".8" stop-color="${C.orange}"/></linearGradient>
    ${title(12, `stroke="${C.ink}" stroke-width="34"`)}${title(0, `stroke="${C.ink}" stroke-width="34"`)}
    ${title(0, 'stroke="#fff" stroke-width="12"')}${title(0, 'fill="url(#g)"')}`,
  ),
  'basketball/ui/UI_PreGame_Ball.png': svgFile(560, 560, ball(104), CENTRED),
  'basketball/ui/UI_InGame_BallBtn.png': svgFile(
    440,
    440,
    `<circle r="105" fill="#fff" fill-opacity=".3" stroke="#fff" stroke-width="4"/>${ball(91)}`,
    CENTRED,
  ),
  'basketball/ui/UI_PreGame_OrangeBtn.png': svgFile(870, 210, plate(ORANGE, 0, 870, 210, 80)),
  'basketball/ui/UI_PreGame_GreenBtn.png': svgFile(700, 180, plate(GREEN, 0, 700, 180, 70)),
  'basketball/ui/UI_InGame_LeftScoreOrange.png': svgFile(320, 228, plate(ORANGE, -80, 400, 228, 60)),
  'basketball/ui/UI_InGame_RightScoreGreen.png': svgFile(320, 228, plate(GREEN, 0, 400, 228, 60)),
};
