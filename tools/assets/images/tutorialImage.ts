/*
 * Composes a tutorial picture as one SVG: a square photo with overlays and gesture drawings, and a
 * numbered legend below. Positions arrive as fractions of the photo and are converted to pixels
 * before the drawing helpers use them. Each step feeds both halves, once as a gesture on the photo
 * and once as a legend row, and its index links the two. The renderer turns the result into
 * pixels, which are then packed as a palette PNG.
 */
import type { Maker } from '../Asset';
import type { V2 } from '../kit/math';
import { C } from '../kit/palette';
import { palettePng } from '../output/palettePng';

/** Points are fractions of the photo, from its top left corner. Images are paths in `service/static`. */
type Gesture = { gesture: 'tap' | 'pinch'; at: V2 } | { gesture: 'drag' | 'twoFingerDrag'; at: V2; to: V2 };
/**
 * A step has either a gesture or an icon. Later code tells them apart by which key is present, not
 * by a tag.
 */
type Step = { title: string; hint: string } & (Gesture | { icon: string });
type Overlay = { marker: V2 } | { image: string; at: V2; size: number; button?: boolean };

export interface Tutorial {
  /** A path in the project. Its central square is shown. */
  background: string;
  overlays?: Overlay[];
  /** Up to four. Gestures are drawn on the photo and numbered in the legend below it. */
  steps: Step[];
}

const [WIDTH, HEIGHT] = [750, 1080];
const SIDE = 640;
const MARGIN = (WIDTH - SIDE) / 2;
/**
 * The fourth row's hint has its baseline at 16 + 640 + 76 + 300 + 30 = 1062, just inside the
 * height of 1080, so a fifth row would not fit.
 */
const ROW = 100;
const PEN = 'fill="none" stroke="#fff" stroke-linecap="round" stroke-linejoin="round"';

const pixels = ([x, y]: V2): V2 => [x * SIDE, y * SIDE];
/**
 * The position is the image's centre, not its corner. `encodeURI` escapes spaces but keeps the
 * slashes of the path.
 */
const image = (path: string, [x, y]: V2, size: number) =>
  `<image href="/service/static/${encodeURI(path)}" x="${x - size / 2}" y="${y - size / 2}" width="${size}" height="${size}"/>`;
const disc = ([x, y]: V2, radius: number, paint: string) =>
  `<circle cx="${x}" cy="${y}" r="${radius}" ${paint}/>`;
const finger = (at: V2) => disc(at, 25, 'fill="#fff" fill-opacity=".55" stroke="#fff" stroke-width="5"');
const badge = (number: number, [x, y]: V2, radius: number) =>
  `${disc([x, y], radius, `fill="${C.purple}"`)}
  <text x="${x}" y="${y + radius * 0.44}" text-anchor="middle" font-family="bold" font-size="${radius * 1.25}" fill="#fff">${number}</text>`;

/** A finger at `from` with an arrow to `to`. */
function swipe(from: V2, to: V2): string {
  // The arrow is drawn along the x axis and then moved and rotated into place. It starts 38 from
  // the centre to clear the finger's radius of 25, so the two points must be further apart than
  // that.
  const length = Math.hypot(to[0] - from[0], to[1] - from[1]);
  const angle = (Math.atan2(to[1] - from[1], to[0] - from[0]) * 180) / Math.PI;
  return `${finger(from)}<path transform="translate(${from}) rotate(${angle})" d="M38 0H${length}m-18 -16l18 16l-18 16" ${PEN} stroke-width="8"/>`;
}

/**
 * Each case shifts the badge to keep it off the fingers. There is no default, so a new gesture
 * needs its own case here.
 */
function drawGesture(step: Gesture, number: number): string {
  const [x, y] = pixels(step.at);
  const label = (dx: number, dy: number) => badge(number, [x + dx, y + dy], 21);
  switch (step.gesture) {
    case 'tap':
      return finger([x, y]) + disc([x, y], 41, `${PEN} stroke-width="4"`) + label(-42, -42);
    case 'pinch':
      // Two fingers start 24 either side of the point on each axis and move apart along one
      // diagonal.
      return (
        swipe([x - 24, y + 24], [x - 85, y + 85]) +
        swipe([x + 24, y - 24], [x + 85, y - 85]) +
        label(-38, -38)
      );
    case 'drag':
      return swipe([x, y], pixels(step.to)) + label(-36, -36);
    case 'twoFingerDrag': {
      const [toX, toY] = pixels(step.to);
      // Both fingers keep the same offset at start and end, so the arrows run parallel, 64 pixels
      // apart.
      return [-32, 32].map((dx) => swipe([x + dx, y], [toX + dx, toY])).join('') + label(-82, 0);
    }
  }
}

function drawOverlay(overlay: Overlay): string {
  if ('marker' in overlay)
    return (
      disc(pixels(overlay.marker), 20, `${PEN} stroke-width="6"`) +
      disc(pixels(overlay.marker), 9, 'fill="#fff"')
    );
  // `size` is a fraction of the photo's side. The button disc has a radius of 0.85 of the image
  // size, more than the 0.71 from centre to corner, so it covers the whole square.
  const [at, size] = [pixels(overlay.at), overlay.size * SIDE];
  return (overlay.button ? disc(at, size * 0.85, `fill="${C.ink}"`) : '') + image(overlay.image, at, size);
}

function drawLegend(step: Step, row: number): string {
  const y = SIDE + 76 + row * ROW;
  const sign =
    'icon' in step
      ? disc([32, y], 32, `fill="${C.purple}"`) + image(step.icon, [32, y], 44)
      : badge(row + 1, [32, y], 32);
  // Title and hint go into the markup unescaped, so they must already be valid SVG text.
  return `${sign}<text x="88" y="${y - 4}" font-family="bold" font-size="30" fill="#fff">${step.title}</text>
    <text x="88" y="${y + 30}" font-family="medium" font-size="26" fill="#d3d5e6">${step.hint}</text>`;
}

/** Composes a photo with drawn gestures and a legend, on a clear ground for the dark tutorial sheet. */
export const tutorialImage =
  ({ background, overlays = [], steps }: Tutorial): Maker =>
  async (renderer) => {
    // An icon step draws nothing on the photo but still uses up its number: with tap, icon, drag,
    // the photo shows 1 and 3, matching the legend.
    const gestures = steps.map((step, i) => ('gesture' in step ? drawGesture(step, i + 1) : ''));
    // Gestures come after the overlays so that they lie on top. The legend is outside the clipped
    // group, which would otherwise cut it off below the photo.
    const content = `<g transform="translate(${MARGIN} 16)">
    <clipPath id="photo"><rect width="${SIDE}" height="${SIDE}" rx="40"/></clipPath>
    <g clip-path="url(#photo)">
      <image href="/${background}" width="${SIDE}" height="${SIDE}" preserveAspectRatio="xMidYMid slice"/>
      <rect width="${SIDE}" height="${SIDE}" fill="#09102b" fill-opacity=".25"/>
      <g style="filter: drop-shadow(0 2px 5px #000c)">${overlays.map(drawOverlay).join('')}${gestures.join('')}</g>
    </g>${steps.map(drawLegend).join('')}</g>`;
    return palettePng(await renderer.svg(WIDTH, HEIGHT, content));
  };
