/*
 * Holds the shared text styles in one sheet; link spreads a textSize result before adding its own
 * underline and color.
 */
import { StyleSheet } from 'react-native';
import { textSize } from '../textSize';

export const TextStyles = StyleSheet.create({
  default: textSize(16, 19),
  button: { fontSize: 14, color: 'white' },
  headline: textSize(24, 28),
  title: textSize(24, 28),
  subheader: textSize(16, 19),
  caption: textSize(12, 14),
  small: textSize(10, 11),
  link: { ...textSize(16, 19), textDecorationLine: 'underline', color: 'lightgray' },
});
