import { PixelRatio, type TextStyle } from 'react-native';
import { device } from '#/platform/device';

/** In a tighter line, Android cuts off the lower ends of the letters, and iPhones cut off accents and emojis. */
const MIN_ON_PHONES = 1.2;

/** How much a text in a place of limited size grows with the system's text size. */
export const MAX_COMPACT_SCALE = 1.3;

/**
 * With a large system text size, Android enlarges the height of a line less than its text. A line less than this many
 * times as high as its text then gets no height, so that the text always fits.
 */
const MIN_ENLARGED_ON_ANDROID = 1.3;

/** Returns the style of a font size. The line height defaults to the font size. */
export function textSize(
  fontSize: number,
  lineHeight = fontSize,
): Pick<TextStyle, 'fontSize' | 'lineHeight' | 'includeFontPadding'> {
  if (device.os === 'web') return { fontSize, lineHeight };
  const isEnlarged = device.os === 'android' && PixelRatio.getFontScale() > 1;
  if (isEnlarged && lineHeight < MIN_ENLARGED_ON_ANDROID * fontSize)
    return { fontSize, includeFontPadding: false };
  return { fontSize, lineHeight: Math.max(lineHeight, MIN_ON_PHONES * fontSize) };
}
