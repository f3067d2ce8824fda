// Renders the map pins, the default share banner and the default thumbnail: npx tsx tools/images/make.ts
import { readFileSync } from 'node:fs';
import { launchBrowser } from '../browser';

/**
 * Shapes refer to this by its id as url(#brand), so the loop below puts it into every SVG. Its
 * coordinates are fractions of the painted shape's bounding box, so the colours run from the top
 * left to the bottom right of whichever shape uses it.
 */
const GRADIENT = `<linearGradient id="brand" x2="1" y2="1">
  <stop stop-color="#ff78a6"/><stop offset="1" stop-color="#8b5ef4"/></linearGradient>`;

/**
 * The path is relative to the working directory, as are the output paths, so run this from the
 * directory that holds node_modules.
 */
const FONT = readFileSync('node_modules/@expo-google-fonts/barlow/700Bold/Barlow_700Bold.ttf', 'base64');

/** The logo, on a grid of 32 by 32. */
const mark = (color: string, transform: string) =>
  `<path transform="${transform}" d="M16 4l10.4 6v12L16 28 5.6 22V10zM16 16V4M16 16l10.4 6M16 16L5.6 22"
    fill="none" stroke="${color}" stroke-width="2.4" stroke-linejoin="round" stroke-linecap="round"/>`;

const pin = (fill: string) =>
  `<path d="M9 23C3.8 17.6 1 13.2 1 9a8 8 0 0 1 16 0c0 4.2-2.8 8.6-8 14z" fill="${fill}" stroke="#fff"/>
  <circle cx="9" cy="9" r="3" fill="#fff"/>`;

const disc = '<circle cx="16" cy="16" r="15" fill="url(#brand)" stroke="#fff" stroke-width="1.5"/>';

const banner = `<rect width="400" height="210" fill="url(#brand)"/>${mark('#fff', 'translate(82 62) scale(2)')}
  <text x="152" y="110" font-size="46" fill="#fff">Plenoro</text>
  <text x="200" y="152" font-size="15" fill="#fff" text-anchor="middle">Real places, captured in 3D</text>`;

const PINS = 'src/feeds/map/images';

/**
 * The viewBox times pixelsPerUnit gives the viewport: 18 by 24 at 3 is 54 by 72. In the space
 * icon, the logo shrinks to 32 * .6 = 19.2 units, and an offset of (32 - 19.2) / 2 = 6.4 centres
 * it.
 */
const IMAGES: [path: string, viewBox: [number, number], pixelsPerUnit: number, svg: string][] = [
  [`${PINS}/map_pin_selected.png`, [18, 24], 3, pin('url(#brand)')],
  [`${PINS}/map_pin_selected_large.png`, [18, 24], 6, pin('url(#brand)')],
  [`${PINS}/map_pin_unselected.png`, [18, 24], 3, pin('#9d9ea6')],
  [`${PINS}/spaceIcon.png`, [32, 32], 3, disc + mark('#fff', 'translate(6.4 6.4) scale(.6)')],
  [`${PINS}/spaceClusterIcon.png`, [32, 32], 3, disc],
  ['service/static/share/banner.jpg', [400, 210], 3, banner],
  ['service/static/v2/frames/transparency.png', [64, 64], 3, mark('#9d9ea680', 'translate(16 16)')],
];

const browser = await launchBrowser();
const page = await browser.newPage();
for (const [path, [width, height], scale, svg] of IMAGES) {
  await page.setViewportSize({ width: width * scale, height: height * scale });
  await page.setContent(`<style>
    @font-face { font-family: Brand; src: url(data:font/ttf;base64,${FONT}) }
    body { margin: 0; font-family: Brand } svg { display: block }</style>
    <svg viewBox="0 0 ${width} ${height}">${GRADIENT}${svg}</svg>`);
  // The embedded font loads asynchronously, so a screenshot taken earlier could show the banner's
  // text in a fallback font.
  await page.evaluate('document.fonts.ready');
  // The file extension selects PNG or JPEG. JPEG has no transparency, but the banner's rectangle
  // fills its whole viewBox.
  await page.screenshot({ path, omitBackground: true });
}
await browser.close();
