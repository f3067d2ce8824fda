/** Renders the app icon, the adaptive icon's layers and the splash image: `npx tsx tools/appIcons.ts`. */
import { fileURLToPath } from 'node:url';
import { Colors } from '../src/ui/appKit/Colors';
import { LOGO_PATH } from '../src/ui/screens/logoPath';
import { launchBrowser } from './browser';

const SIZE = 1024;

/**
 * The gradient runs from pink in the bottom left corner to purple in the top right.
 */
const background = `
  <linearGradient id="brand" x1="0" y1="1" x2="1" y2="0">
    <stop stop-color="${Colors.Pink}"/><stop offset="1" stop-color="${Colors.Purple}"/>
  </linearGradient>
  <rect width="32" height="32" fill="url(#brand)"/>`;

/**
 * Moves the centre of the 32 unit square to the origin, scales, and moves it back, so the logo
 * stays centred at any scale. The stroke is scaled too: at 0.5 its 2.4 units become 1.2.
 */
const logo = (scale: number) => `
  <path d="${LOGO_PATH}" transform="translate(16 16) scale(${scale}) translate(-16 -16)"
    fill="none" stroke="#fff" stroke-width="2.4" stroke-linejoin="round" stroke-linecap="round"/>`;

const IMAGES = {
  icon: background + logo(0.75),
  // Launchers crop an adaptive icon to its middle two thirds.
  'adaptive-foreground': logo(0.5),
  'adaptive-background': background,
  splash: logo(1),
};

const browser = await launchBrowser();
const page = await browser.newPage({ viewport: { width: SIZE, height: SIZE } });
for (const [name, content] of Object.entries(IMAGES)) {
  await page.setContent(`<body style="margin:0"><svg viewBox="0 0 32 32" display="block">${content}</svg>`);
  const path = fileURLToPath(new URL(`../assets/${name}.png`, import.meta.url));
  // Without the page's own background, the images that lack the gradient stay transparent around
  // the logo.
  await page.screenshot({ path, omitBackground: true });
}
await browser.close();
