import { device } from '#/platform/device';

/** In a tighter line, Android cuts off the lower ends of the letters, and iPhones cut off accents and emojis. */
const MIN_ON_PHONES = 1.2;

/** How much a text in a place of limited size grows with the system's text size. */
export const MAX_COMPACT_SCALE = 1.3;

/** Returns the style of a font size. The line height defaults to the font size. */
export const textSize = (fontSize: number, lineHeight = fontSize) => ({
  fontSize,
  lineHeight: device.os === 'web' ? lineHeight : Math.max(lineHeight, MIN_ON_PHONES * fontSize),
});
