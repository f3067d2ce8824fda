import type { StyleProp, TextInput, TextInputProps, TextStyle, ViewStyle } from 'react-native';
import { phoneNumbers } from '#/platform/phoneNumber';
import { Colors } from './Colors';
import { FormattedPhoneController } from './FormattedPhoneController';
import { InputFocusController } from './InputFocusController';
import { InputStyles } from './InputStyles';
import { PhoneNumberField } from './PhoneNumberField';

export const isPhoneNumber = phoneNumbers.isComplete;

const TEXT: TextStyle = {
  fontSize: 24,
  fontFamily: 'DIN2014-Bold',
  textAlign: 'left',
  color: Colors.Black,
};

export interface PhoneInputFieldProps {
  value?: string;
  onChangeText?: (e164: string) => void;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  textProps?: TextInputProps;
  setRef?: (input: TextInput | null) => void;
  autoFocus?: boolean;
  testID?: string;
  onFocus?: () => void;
  onBlur?: () => void;
}

/** A field for a phone number, formatted while it is typed. */
export function PhoneInputField({
  value,
  onChangeText,
  style,
  textStyle,
  textProps,
  setRef,
  autoFocus,
  testID,
  onFocus,
  onBlur,
}: PhoneInputFieldProps) {
  return (
    <InputFocusController onFocus={onFocus} onBlur={onBlur}>
      {(focus) => (
        <FormattedPhoneController value={value} onChangeText={onChangeText}>
          {(phone) => (
            <PhoneNumberField
              inputRef={setRef}
              value={phone.value}
              onChangePhoneNumber={phone.onChangeText}
              textStyle={[TEXT, textStyle]}
              style={[
                InputStyles.input,
                InputStyles.phoneInput,
                focus.focused && InputStyles.inputFocused,
                style,
              ]}
              textProps={{
                selectionColor: Colors.Pink,
                clearButtonMode: 'never',
                ...textProps,
                onFocus: focus.onFocus,
                onBlur: focus.onBlur,
                autoFocus,
                testID,
              }}
            />
          )}
        </FormattedPhoneController>
      )}
    </InputFocusController>
  );
}
