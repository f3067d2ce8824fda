import type { Ref } from 'react';
import {
  type StyleProp,
  StyleSheet,
  TextInput,
  type TextInputProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { device } from '#/platform/device';
import { phoneNumbers } from '#/platform/phoneNumber';
import { Colors } from './Colors';
import { Flag } from './Flag';

export interface PhoneNumberFieldProps {
  inputRef?: Ref<TextInput>;
  value: string;
  onChangePhoneNumber: (text: string) => void;
  textProps?: TextInputProps;
  textStyle?: StyleProp<TextStyle>;
  style?: StyleProp<ViewStyle>;
}

const HOME = device.country();
const HOME_CODE = phoneNumbers.callingCode(HOME);

/** Adds the country code, which users usually omit but a complete number requires. */
function withCountry(text: string, before: string): string {
  if (!HOME_CODE || !/\d/.test(text) || text.includes('+')) return text;
  const lostItsPlus = before === `+${text}`;
  return lostItsPlus ? before : `${HOME_CODE} ${text}`;
}

/** A field for a phone number, with the flag of its country. */
export function PhoneNumberField({
  inputRef,
  value,
  onChangePhoneNumber,
  textProps,
  textStyle,
  style,
}: PhoneNumberFieldProps) {
  return (
    <View style={[styles.row, style]}>
      <Flag country={value ? phoneNumbers.country(value) : HOME} width={35} height={25} />
      <TextInput
        ref={inputRef}
        accessibilityLabel="Phone number"
        placeholder={HOME_CODE}
        placeholderTextColor={Colors.Grey}
        autoComplete="tel"
        keyboardType="phone-pad"
        {...textProps}
        value={value}
        onChangeText={(text) => onChangePhoneNumber(withCountry(text, value))}
        style={[styles.text, textStyle]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  // Fills the row height to enlarge the touch target.
  text: { flex: 1, alignSelf: 'stretch', minWidth: 0, marginLeft: 10, padding: 0, outlineWidth: 0 },
});
