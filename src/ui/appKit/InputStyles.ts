import { StyleSheet } from 'react-native';
import { device } from '#/platform/device';
import { textSize } from '../textSize';
import { Colors } from './Colors';

const inputText = {
  ...textSize(24),
  fontFamily: 'DIN2014-Bold',
  textAlign: 'left',
  color: Colors.Black,
} as const;

/** For inputs of one line. An iPhone otherwise ends a long text after a whole word, as if nothing followed. */
export const ONE_LINE = { lineBreakModeIOS: 'tail' } as const;

/** Shared styles for form inputs. */
export const InputStyles = StyleSheet.create({
  input: { height: 50, borderBottomWidth: 1, borderBottomColor: Colors.GreyLight },
  /** The input shrinks to offset the thicker border, avoiding a layout shift. */
  inputFocused: { marginTop: 1, height: 49, borderBottomWidth: 2, borderBottomColor: Colors.Purple },
  textInput: {},
  phoneInput: {},
  /**
   * Browsers clip the accents of a one-line input, unless its line is higher than the input. An iPhone misplaces the
   * text of one with a line height. 0 stands for none.
   */
  oneLine: device.os === 'android' ? {} : { lineHeight: device.os === 'web' ? 52 : 0 },
  inputText,
  inputPlaceholderText: { ...inputText, color: Colors.Grey },
});
