/** The logo, a view into the corner of a room, as an SVG path in a 32 × 32 box. */
export const LOGO_PATH = 'M16 4l10.4 6v12L16 28 5.6 22V10zM16 16V4M16 16l10.4 6M16 16L5.6 22';
