import { useEffect, useRef } from 'react';
import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';
import { truncate } from '#/core/truncate';
import { Colors } from '#/ui/panelKit/Colors';
import { Input } from '#/ui/panelKit/Input';
import { useStableCallback } from '#/ui/useStableCallback';

interface EditableTextProps {
  testID?: string;
  value: string;
  maxCharacters: number;
  /** The placeholder. */
  defaultText?: string;
  numberOfLines?: number;
  inputStyle?: StyleProp<TextStyle>;
  onTextChangedCb: (text: string) => void;
  editingTextChangedCb: (isEditing: boolean, text: string) => void;
  textLengthChangedCb: (length: number) => void;
}

const noop = () => {};

/** A text field of the note card. The return key ends editing, in a multi-line field too. */
export function EditableText({
  testID,
  value,
  maxCharacters,
  defaultText = 'Enter Text',
  numberOfLines = 1,
  inputStyle,
  onTextChangedCb,
  editingTextChangedCb,
  textLengthChangedCb,
}: EditableTextProps) {
  /** Null once unmounted: the input reports focus and blur with a delay. */
  const isFocused = useRef<boolean | null>(false);
  const report = useStableCallback((focused: boolean) => {
    if (isFocused.current === null) return;
    isFocused.current = focused;
    if (focused) textLengthChangedCb(value.length);
    editingTextChangedCb(focused, value);
  });
  useEffect(() => {
    isFocused.current = false;
    return () => {
      // An input that is removed, as under a dialog, reports no blur.
      if (isFocused.current) report(false);
      isFocused.current = null;
    };
  }, [report]);

  const onChangeText = (typed: string) => {
    const cut = truncate(typed, maxCharacters);
    textLengthChangedCb(cut.length);
    onTextChangedCb(cut);
  };

  return (
    <Input
      testID={testID}
      value={value}
      placeholder={defaultText}
      placeholderTextColor={Colors.dimWhite}
      multiline={numberOfLines > 1}
      numberOfLines={numberOfLines}
      returnKeyType="done"
      blurOnSubmit
      // A browser inserts a line break unless there is a handler.
      onSubmitEditing={noop}
      style={[styles.input, inputStyle]}
      onChangeText={onChangeText}
      onFocus={() => report(true)}
      onBlur={() => report(false)}
    />
  );
}

const styles = StyleSheet.create({
  input: {
    width: '100%',
    color: Colors.white,
    backgroundColor: 'transparent',
    borderWidth: 0,
    borderRadius: 0,
    paddingHorizontal: 0,
  },
});
