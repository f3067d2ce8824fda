/*
 * Turns a table of small vector drawings into JPEG avatars by letting a browser page render them.
 * Four helpers build SVG fragments as strings on a 100 × 100 square, and a table entry joins them
 * into one drawing beside its two gradient colours. Later fragments paint over earlier ones, so
 * their order within an entry matters. The exported list of names supplies the valid arguments for
 * the renderer, which puts the chosen drawing into the page it is given and takes a screenshot.
 */
import type { Page } from 'playwright-core';

/**
 * The default colour of the four helpers. Changing it recolours each fragment that passes no
 * colour of its own.
 */
const INK = '#fbf3e4';
/**
 * An open path would be filled with black by default in SVG, hence the explicit fill of none.
 * Widths are in units of the 100-unit square: at 320 pixels a width of 5 comes out 16 pixels
 * thick.
 */
const line = (d: string, width = 5, colour = INK) =>
  `<path d="${d}" fill="none" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round"/>`;
/**
 * One path may hold several closed outlines, such as the three columns of small_museums, which
 * then share a colour.
 */
const shape = (d: string, colour = INK) => `<path d="${d}" fill="${colour}"/>`;
const dot = (x: number, y: number, r: number, colour = INK) =>
  `<circle cx="${x}" cy="${y}" r="${r}" fill="${colour}"/>`;
/**
 * The outline starts at its base (0, 0) and its tip lies 26 units above. SVG applies the
 * transforms from right to left: scale, turn about the base, then move the base to (x, y). With
 * size 0.7 and angle -60 at (40, 84) the leaf is 18.2 units long, and its tip lands near (24.2,
 * 74.9), up and to the left.
 */
const leaf = (x: number, y: number, size: number, angle: number, colour = INK) =>
  `<path transform="translate(${x} ${y}) rotate(${angle}) scale(${size})" d="M0 0C6-8 6-18 0-26C-6-18-6-8 0 0Z" fill="${colour}"/>`;

/** The avatars of the sample accounts on a 100 × 100 square: two background colours and a drawing. */
const EMBLEMS: Record<string, [from: string, to: string, drawing: string]> = {
  courtyard_notes: [
    '#e9a15b',
    '#b9553b',
    shape('M28 78V48a22 22 0 0 1 44 0v30Z') +
      shape('M37 78V50a13 13 0 0 1 26 0v28Z', '#2f6f86') +
      dot(57, 62, 2, '#f2c230'),
  ],
  the_workshop: [
    '#8a6a4c',
    '#4d3828',
    shape('M22 38h34v14H22Z') + shape('M56 40l10-6v22l-10-6Z') + shape('M35 52h9v30h-9Z', '#e2a63a'),
  ],
  harbour_walks: [
    '#3d6f93',
    '#1f3f5c',
    line('M50 30v46M30 58c2 14 12 20 20 20s18-6 20-20M38 42h24', 6) + dot(50, 25, 6, '#f0b545'),
  ],
  skylight_gallery: [
    '#efe4d2',
    '#d3bfa2',
    shape('M26 24h48v52H26Z', '#26262a') +
      shape('M31 29h38v42H31Z', '#e2763b') +
      shape('M31 52c10-10 16-2 22-8s10-4 16 0v27H31Z', '#2f4a66') +
      dot(58, 40, 6, '#f4c06a'),
  ],
  moss_and_stone: [
    '#7c9645',
    '#49652f',
    shape('M24 72c0-12 12-16 26-16s26 4 26 16Z') +
      shape('M34 54c0-9 8-12 16-12s17 3 17 12Z', '#cfd3c4') +
      shape('M42 40c0-7 5-9 10-9s9 3 9 9Z', '#a9b29c'),
  ],
  the_reading_room: [
    '#2f6b5c',
    '#173b36',
    shape('M50 36c-8-6-18-7-28-6v40c10-1 20 0 28 6c8-6 18-7 28-6V30c-10-1-20 0-28 6Z') +
      line('M50 38v36', 3, '#2f6b5c') +
      line('M30 42h12M30 50h12M58 42h12M58 50h12', 2.5, '#b98a5a'),
  ],
  lemon_and_tile: [
    '#5fa39b',
    '#2f6f78',
    shape('M26 52c0-14 12-22 24-22s24 8 28 22c-4 14-16 22-28 22S26 66 26 52Z', '#f2c230') +
      leaf(58, 34, 0.8, 40, '#e4efc8'),
  ],
  clinker_built: [
    '#c9d7dc',
    '#7fa0ae',
    shape('M18 46h64c-4 20-14 28-32 28S22 66 18 46Z', '#2a4d66') +
      line('M22 55h56M27 63h46', 2.5) +
      line('M50 46V22', 4, '#7b5433') +
      shape('M54 24c10 4 14 10 16 18H54Z', '#c9483a'),
  ],
  tea_house_days: [
    '#e8d9bd',
    '#c9a876',
    shape('M28 44h40c0 20-6 32-20 32S28 64 28 44Z', '#3f6a5a') +
      line('M68 50c10-2 11 14-3 14', 5, '#3f6a5a') +
      line('M40 36c-4-6 4-8 0-14M54 36c-4-6 4-8 0-14', 3.5, '#8a6a4c'),
  ],
  north_light: [
    '#a9c9d6',
    '#5f8aa0',
    shape('M26 24h48v52H26Z') +
      line('M50 24v52M26 41h48M26 58h48', 4, '#5f8aa0') +
      shape('M52 26h20v13H52Z', '#f4c06a'),
  ],
  paper_and_ink: [
    '#8c4a5c',
    '#4b2534',
    shape('M68 22c-22 6-32 24-36 46l-6 12 12-8c20-6 32-24 30-50Z') +
      line('M28 76c10-20 20-32 34-46', 2.5, '#8c4a5c'),
  ],
  quay_kitchen: [
    '#d9673f',
    '#a33f28',
    shape('M20 50c10-16 32-18 46-4l14-10v28l-14-10c-14 14-36 12-46-4Z') +
      dot(34, 47, 3, '#a33f28') +
      line('M46 42c4 5 4 11 0 16', 2.5, '#a33f28'),
  ],
  doors_of_the_south: [
    '#f0dcb8',
    '#dcb37c',
    shape('M32 80V36a18 18 0 0 1 36 0v44Z', '#2f6f93') +
      line('M50 20v60M36 48h28M36 64h28', 2.5, '#1d4a66') +
      dot(56, 57, 2.5, '#f2c230'),
  ],
  lantern_makers: [
    '#37406b',
    '#1d2140',
    shape('M38 30h24l8 12-6 26H36l-6-26Z', '#f4b65c') +
      line('M50 30V18M40 74h20M34 42h32M42 30l-2 38M58 30l2 38', 3, '#3a2a22'),
  ],
  clay_on_the_wheel: [
    '#d9a184',
    '#a8623f',
    shape('M40 24h20c-2 10 14 14 14 28 0 14-10 22-24 22S26 66 26 52c0-14 16-18 14-28Z') +
      line('M29 46c12 5 30 5 42 0M28 56c14 5 30 5 44 0', 3, '#a8623f'),
  ],
  lighthouse_log: [
    '#7fb0c4',
    '#3c6f8a',
    shape('M42 34h16l6 46H36Z') +
      shape('M41 44h18l1.4 10H39.6ZM38.4 64h23.2l1.4 10H37Z', '#c8503c') +
      shape('M43 24h14v10H43Z', '#f4c06a') +
      shape('M40 24l10-8 10 8Z', '#c8503c'),
  ],
  climbing_roses: [
    '#e7b9c4',
    '#c46a86',
    [0, 72, 144, 216, 288].map((a) => leaf(50, 48, 1, a, '#a82d57')).join('') +
      dot(50, 48, 7, '#f4c06a') +
      leaf(40, 84, 0.7, -60, '#4c7a4e') +
      leaf(60, 84, 0.7, 60, '#4c7a4e'),
  ],
  rope_and_knot: [
    '#51707a',
    '#2b434c',
    line('M22 60c14-26 34-26 40-10s-18 22-24 8 16-26 40-12', 8, '#e0c48e') +
      line('M22 60c14-26 34-26 40-10', 8, '#cdaa6c'),
  ],
  window_seat: [
    '#c98a5b',
    '#8a4f33',
    shape('M28 66V42a22 22 0 0 1 44 0v24Z', '#f6e3b4') +
      line('M50 20v46M28 46h44', 3.5, '#8a4f33') +
      shape('M22 66h56v10H22Z'),
  ],
  small_museums: [
    '#5b6b8c',
    '#333f5c',
    shape('M22 42L50 24l28 18Z') +
      shape('M28 46h7v24h-7ZM46.500 46h7v24h-7ZM65 46h7v24h-7Z') +
      shape('M22 72h56v6H22Z', '#f0b545'),
  ],
  morning_market: [
    '#f4cf7a',
    '#e2934a',
    shape('M22 34h56v12a7 7 0 0 1-14 0 7 7 0 0 1-14 0 7 7 0 0 1-14 0 7 7 0 0 1-14 0Z', '#b8443a') +
      shape('M36 34h14v12a7 7 0 0 1-14 0ZM64 34h14v12a7 7 0 0 1-14 0Z') +
      shape('M28 60h44v16H28Z', '#7b5433'),
  ],
  bamboo_fence: [
    '#a9bf73',
    '#64843f',
    line('M32 20v60M50 20v60M68 20v60', 9, '#efe6b8') + line('M24 38h52M24 62h52', 5, '#8a6a3c'),
  ],
  brick_by_brick: [
    '#dcc9b4',
    '#b89c82',
    shape('M22 28h26v13H22ZM52 28h26v13H52ZM22 59h26v13H22ZM52 59h26v13H52Z', '#a8523a') +
      shape('M22 43.500h11v13H22ZM37 43.500h26v13H37ZM67 43.500h11v13H67Z', '#c4704f'),
  ],
  the_slow_walk: [
    '#8fb39a',
    '#4d7a68',
    shape('M14 80l24-40 14 20 10-14 24 34Z', '#2f5347') +
      dot(66, 32, 8, '#f4dc9a') +
      line('M40 80c10-8-8-12 6-20', 4),
  ],
  plenoro: ['#6c4ab6', '#2b2350', line('M50 20l26 15v30L50 80 24 65V35ZM24 35l26 15 26-15M50 50v30', 5)],
};

/**
 * Keeps the order in which the table lists its entries.
 */
export const emblemNames = Object.keys(EMBLEMS);

/** Renders the avatar of a sample account. */
export async function emblem(page: Page, name: string): Promise<Buffer> {
  // The cast hides a missing entry from the type checker. A name that is not in the table yields
  // undefined, so the destructuring throws before the page is touched.
  const [from, to, drawing] = EMBLEMS[name] as (typeof EMBLEMS)[string];
  // The viewport has the size of the SVG, so a plain screenshot holds the drawing and nothing
  // else. Change both sizes together.
  await page.setViewportSize({ width: 320, height: 320 });
  // Without the zero margin, the browser's default body margin would shift the drawing and cut off
  // its far edges. The call replaces the page's content, so one page can serve many emblems in
  // turn, but calls on the same page must not overlap.
  await page.setContent(`<body style="margin:0"><svg viewBox="0 0 100 100" width="320" height="320">
    <defs><linearGradient id="g" x2="0.4" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient></defs>
    <rect width="100" height="100" fill="url(#g)"/>${drawing}</svg>`);
  return page.screenshot({ type: 'jpeg', quality: 84 });
}
