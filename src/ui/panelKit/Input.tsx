import { memo, useEffect, useRef } from 'react';
import { StyleSheet, TextInput, type TextInputProps, type TextStyle } from 'react-native';
import { device } from '#/platform/device';
import { ONE_LINE } from '../appKit/InputStyles';
import { MAX_COMPACT_SCALE, textSize } from '../textSize';
import { Colors } from './Colors';
import { Constants } from './Constants';
import { fontFamily } from './fontFamily';
import { KzView } from './KzView';
import { TextStyles } from './TextStyles';
import { textInputBus } from './textInputBus';
import { UI_DEBOUNCE_TIME_MS } from './timing';
import { useDebounced } from './useDebounced';

export interface InputProps extends Omit<TextInputProps, 'children' | 'textAlign'> {
  textAlign?: TextStyle['textAlign'];
  /** Fallback for `placeholder`. */
  children?: string;
}

export const Input = memo(function Input({
  style,
  textAlign,
  children,
  placeholder = children,
  placeholderTextColor = Colors.gray,
  onFocus,
  onBlur,
  ...other
}: InputProps) {
  const focused = useRef(false);
  // Reports the new input's focus before the old input's blur.
  const emitFocus = useDebounced(onFocus, UI_DEBOUNCE_TIME_MS - 2);
  const emitBlur = useDebounced(onBlur, UI_DEBOUNCE_TIME_MS);
  useEffect(
    () => () => {
      if (focused.current) textInputBus.emitTextInputDidHide();
    },
    [],
  );
  const textStyle: TextStyle = StyleSheet.flatten([TextStyles.default, styles.input, style]);
  const { fontSize = 16, height } = textStyle;
  // Browsers clip the accents of a one-line input, unless its line is higher than the input.
  const isClipped = device.os === 'web' && !other.multiline;
  const lineHeight = isClipped ? Number(height ?? 1.5 * fontSize) + 2 : textStyle.lineHeight;
  return (
    <KzView stopEventPropagation>
      <TextInput
        aria-label={placeholder}
        placeholder={placeholder}
        placeholderTextColor={placeholderTextColor}
        maxFontSizeMultiplier={MAX_COMPACT_SCALE}
        {...(!other.multiline && ONE_LINE)}
        style={[textStyle, textSize(fontSize, lineHeight), textAlign && { textAlign }]}
        {...other}
        onFocus={(event) => {
          textInputBus.emitTextInputDidShow();
          focused.current = true;
          emitFocus(event);
        }}
        onBlur={(event) => {
          textInputBus.emitTextInputDidHide();
          focused.current = false;
          emitBlur(event);
        }}
      />
    </KzView>
  );
});

const styles = StyleSheet.create({
  input: {
    fontFamily,
    borderWidth: 2,
    borderColor: 'transparent',
    margin: 'auto',
    paddingVertical: Constants.padding,
    paddingHorizontal: Math.max(Constants.padding, Constants.cornerRadius),
    borderRadius: Constants.cornerRadius,
    backgroundColor: Colors.white,
    color: Colors.blackish,
    textAlignVertical: 'top',
    outlineWidth: 0,
  },
});
