/*
 * Turns line drawings into white PNG icons, most of them taken from the app kit so that both sets
 * match. A table maps each output name to a drawing and its display size, and the final step wraps
 * every entry in the same SVG with round strokes. A drawing's `line` is stroked and its `solid` is
 * filled.
 */
import { type Drawing, drawings } from '../../../src/ui/appKit/icons/drawings';
import { type Assets, svgFile } from '../Asset';

/**
 * A rounded frame as closed path data. More commands are appended directly to it, so an addition
 * must start with its own absolute `M`.
 */
const FRAME = 'M6.5 5h11a3 3 0 0 1 3 3v8a3 3 0 0 1-3 3h-11a3 3 0 0 1-3-3V8a3 3 0 0 1 3-3z';

/** Icons on the app kit's grid of 24, with the size at which they are shown. */
const ICONS: Record<string, [Drawing, number]> = {
  'general/help_icon': [{ line: `${drawings.help.line}M12 16.9v.01` }, 30],
  'general/first_person': [
    {
      line: 'M2 12c2.4-4.4 5.7-6.6 10-6.6s7.6 2.2 10 6.6c-2.4 4.4-5.7 6.6-10 6.6S4.4 16.4 2 12z',
      solid: 'M10 12a2 2 0 1 0 4 0a2 2 0 1 0-4 0z',
    },
    30,
  ],
  'general/third_person': [drawings['web-orbit-around'], 30],
  'spatial-notes/icons/x': [drawings.close, 30],
  'spatial-notes/icons/plus': [drawings.add, 30],
  'spatial-notes/icons/trash': [drawings.delete, 30],
  'spatial-notes/icons/delete': [drawings.delete, 22],
  'spatial-notes/icons/back_arrow': [drawings.back, 22],
  'spatial-notes/icons/forward_arrow': [drawings.forward, 22],
  'spatial-notes/icons/collapse': [drawings.collapse, 22],
  'spatial-notes/icons/expand': [drawings.expand, 22],
  'spatial-notes/icons/note_icon': [drawings['notes-opened'], 30],
  'mesh-crop/icons/undo': [drawings.undo, 30],
  'mesh-crop/icons/back_arrow': [drawings['left-arrow'], 30],
  'mesh-crop/icons/type_object': [
    { line: 'M12 2.8l8 4.6v9.2l-8 4.6-8-4.6V7.4zM4.3 7.6L12 12l7.7-4.4M12 12v9' },
    30,
  ],
  'trailers/icons/play': [{ solid: 'M10 8.2v7.6l6-3.8z' }, 36],
  'trailers/icons/pause': [{ solid: 'M9 8.5h.6v7H9zM14.4 8.5h.6v7h-.6z' }, 36],
  'trailers/icons/add_frame': [{ line: `${FRAME}M12 9v6M9 12h6` }, 36],
  'trailers/icons/add_clip': [
    {
      line: 'M5.5 8h9a3 3 0 0 1 3 3v6a3 3 0 0 1-3 3h-9a3 3 0 0 1-3-3v-6a3 3 0 0 1 3-3zM7 4h10.5a4 4 0 0 1 4 4v7.5M10 11.5v5M7.5 14h5',
    },
    36,
  ],
  'trailers/icons/delete': [
    { line: 'M8.5 5.5H18a3 3 0 0 1 3 3v7a3 3 0 0 1-3 3H8.5L2.5 12zM11.5 9.5l5 5M16.5 9.5l-5 5' },
    36,
  ],
  'trailers/icons/clear': [drawings.delete, 32],
  'trailers/icons/save_white': [drawings.save, 36],
  'trailers/icons/save_confirm': [
    { line: 'M3 12a9 9 0 1 0 18 0a9 9 0 1 0-18 0zM8 12.3l2.8 2.8 5.2-5.7' },
    36,
  ],
};

/**
 * Renders at three times the display size: 30 becomes 90 pixels. The empty defaults keep the word
 * "undefined" out of the path data when a drawing has only one part. The thinner stroke evens out
 * the scaling from the 24 grid: 2 at size 30 shows as 2.5, and 1.7 at size 36 as 2.55.
 */
export const icons: Assets = Object.fromEntries(
  Object.entries(ICONS).map(([name, [{ line = '', solid = '' }, size]]) => [
    `${name}.png`,
    svgFile(
      size * 3,
      size * 3,
      `<g stroke="#fff" stroke-width="${size > 30 ? 1.7 : 2}" stroke-linecap="round" stroke-linejoin="round">
        <path d="${line}" fill="none"/><path d="${solid}" fill="#fff"/></g>`,
      '0 0 24 24',
    ),
  ]),
);
