import { useState } from 'react';
import { Platform, type StyleProp, type TextStyle } from 'react-native';
import { truncate } from '#/core/truncate';
import { Input } from '#/ui/panelKit/Input';

interface Props {
  testID?: string;
  /** The accessible name. Defaults to the placeholder. */
  label?: string;
  /** The initial text. */
  value?: string;
  maxCharacters?: number;
  /** The placeholder. */
  defaultText?: string;
  numberOfLines?: number;
  inputStyle?: StyleProp<TextStyle>;
  onTextChangedCb?(text: string): void;
  textLengthChangedCb?(length: number): void;
  editingTextChangedCb?(isEditing: boolean, text: string): void;
}

const SUBMIT_PROPS =
  Platform.OS === 'web' ? {} : ({ returnKeyType: 'done', submitBehavior: 'blurAndSubmit' } as const);

/** A text field that holds its own text. */
export function EditableText({
  testID,
  value = '',
  maxCharacters = Number.POSITIVE_INFINITY,
  defaultText = 'Enter Text',
  label = defaultText,
  numberOfLines = 1,
  inputStyle,
  onTextChangedCb,
  textLengthChangedCb,
  editingTextChangedCb,
}: Props) {
  const [text, setText] = useState(value);
  return (
    <Input
      {...SUBMIT_PROPS}
      testID={testID}
      aria-label={label}
      value={text}
      placeholder={defaultText}
      numberOfLines={numberOfLines}
      multiline={numberOfLines > 1}
      selectTextOnFocus
      style={inputStyle}
      onChangeText={(typed) => {
        const kept = truncate(typed, maxCharacters);
        setText(kept);
        textLengthChangedCb?.(kept.length);
        onTextChangedCb?.(kept);
      }}
      onFocus={() => {
        textLengthChangedCb?.(text.length);
        editingTextChangedCb?.(true, text);
      }}
      onBlur={() => editingTextChangedCb?.(false, text)}
    />
  );
}
