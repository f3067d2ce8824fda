import { device } from '#/platform/device';

/** In a tighter line, Android cuts off the lower ends of the letters. */
const MIN_ON_ANDROID = 1.2;

/** Returns the style of a font size. The line height defaults to the font size. */
export const textSize = (fontSize: number, lineHeight = fontSize) => ({
  fontSize,
  lineHeight: device.os === 'android' ? Math.max(lineHeight, MIN_ON_ANDROID * fontSize) : lineHeight,
});
