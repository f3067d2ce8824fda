import {
  TextInput as PlatformTextInput,
  type TextInputProps as PlatformTextInputProps,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { autoCompleteProps } from '../accessibilityProps';
import { ClearButton } from './ClearButton';
import { Colors } from './Colors';
import { InputFocusController } from './InputFocusController';
import { InputStyles, ONE_LINE } from './InputStyles';
import { Text } from './Text';

export interface TextInputProps
  extends Pick<
    PlatformTextInputProps,
    | 'value'
    | 'onChangeText'
    | 'placeholder'
    | 'maxLength'
    | 'onSubmitEditing'
    | 'blurOnSubmit'
    | 'autoFocus'
    | 'keyboardType'
    | 'secureTextEntry'
    | 'autoCapitalize'
    | 'autoComplete'
    | 'autoCorrect'
    | 'multiline'
    | 'testID'
  > {
  /** The accessible name. Defaults to the placeholder. */
  label?: string;
  required?: boolean;
  onClearButtonPress?: () => void;
  style?: {
    container?: StyleProp<ViewStyle>;
    input?: StyleProp<TextStyle>;
    clearButton?: StyleProp<ViewStyle>;
  };
  setRef?: (input: PlatformTextInput | null) => void;
  onFocus?: () => void;
  onBlur?: () => void;
}

/** A text input for forms. */
export function TextInput({
  value,
  onChangeText,
  placeholder,
  label = placeholder,
  maxLength = 300,
  required = false,
  onClearButtonPress,
  style = {},
  setRef,
  onFocus,
  onBlur,
  onSubmitEditing,
  blurOnSubmit = false,
  autoFocus = false,
  keyboardType,
  secureTextEntry = false,
  autoCapitalize,
  autoComplete,
  autoCorrect = true,
  multiline = false,
  testID = '',
}: TextInputProps) {
  const missing = required && !value;
  const clearable = !!value && !!onClearButtonPress;
  return (
    <InputFocusController onFocus={onFocus} onBlur={onBlur}>
      {(focus) => (
        <View style={style.container}>
          <PlatformTextInput
            ref={setRef}
            accessibilityLabel={label}
            returnKeyType="done"
            clearButtonMode="never"
            selectionColor={Colors.Pink}
            placeholder={placeholder}
            placeholderTextColor={Colors.Grey}
            maxLength={maxLength}
            value={value}
            onChangeText={onChangeText}
            onSubmitEditing={onSubmitEditing}
            blurOnSubmit={blurOnSubmit}
            autoFocus={autoFocus}
            keyboardType={keyboardType}
            secureTextEntry={secureTextEntry}
            autoCapitalize={autoCapitalize}
            {...autoCompleteProps(autoComplete)}
            autoCorrect={autoCorrect}
            multiline={multiline}
            {...(!multiline && ONE_LINE)}
            testID={testID}
            onFocus={focus.onFocus}
            onBlur={focus.onBlur}
            style={[
              InputStyles.input,
              InputStyles.textInput,
              InputStyles.inputText,
              !multiline && InputStyles.oneLine,
              styles.input,
              clearable && styles.withClearButton,
              missing && styles.withRequiredLabel,
              focus.focused && InputStyles.inputFocused,
              style.input,
            ]}
          />
          {missing && (
            <View style={styles.required}>
              <Text bold uppercase size={12} letterSpacing={0} color={Colors.GreyMediumLight}>
                required
              </Text>
            </View>
          )}
          {clearable && <ClearButton onPress={onClearButtonPress} style={style.clearButton} />}
        </View>
      )}
    </InputFocusController>
  );
}

const styles = StyleSheet.create({
  input: { padding: 0, outlineWidth: 0 },
  withClearButton: { paddingRight: 32 },
  withRequiredLabel: { paddingRight: 76 },
  required: {
    position: 'absolute',
    top: 20,
    right: 0,
    width: 70,
    height: 24,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
});
