import type { TextInput as PlatformTextInput } from 'react-native';
import { COPIES } from '#/core/constants/COPIES';
import { isPhoneNumber, PhoneInput } from '#/ui/appKit/PhoneInput';
import { SwitchButton } from '#/ui/appKit/SwitchButton';
import { TextInput } from '#/ui/appKit/TextInput';

export interface Contact {
  isPhone: boolean;
  email: string;
  phoneNumber: string;
}

export const contactFrom = ({ email, phoneNumber }: { email?: string; phoneNumber?: string }): Contact => ({
  isPhone: !email,
  email: email ?? '',
  phoneNumber: phoneNumber ?? '',
});

/** Returns the selected phone number or email, in the identity service's format. */
export const toRecipient = ({ isPhone, email, phoneNumber }: Contact) =>
  isPhone ? { phoneNumber } : { email: email.trim().toLowerCase() };

export const isComplete = ({ isPhone, email, phoneNumber }: Contact): boolean =>
  isPhone ? phoneNumber.length > 4 : email.includes('@');

export const isValid = async ({ isPhone, email, phoneNumber }: Contact): Promise<boolean> =>
  isPhone ? isPhoneNumber(phoneNumber) : /^[^\s@]+@[^\s@.]+(\.[^\s@.]+)+$/.test(email.trim());

interface Props {
  value: Contact;
  onChange: (contact: Contact) => void;
  onSubmit: () => void;
  setRef: (input: PlatformTextInput | null) => void;
}

/** The input for a phone number or an email address. */
export function ContactInput({ value, onChange, onSubmit, setRef }: Props) {
  const { isPhone, email, phoneNumber } = value;
  return (
    <>
      <SwitchButton
        leftText={COPIES.LOGIN_PHONE_SELECT}
        rightText={COPIES.LOGIN_EMAIL_SELECT}
        onLeftLabel={isPhone}
        onToggle={() => onChange({ ...value, isPhone: !isPhone })}
        containerStyle={{ alignSelf: 'flex-start', marginBottom: 14 }}
      />
      {isPhone ? (
        <PhoneInput
          setRef={setRef}
          testID="phone_input"
          value={phoneNumber}
          onChangeText={(text) => onChange({ ...value, phoneNumber: text })}
          textProps={{ onSubmitEditing: onSubmit }}
        />
      ) : (
        <TextInput
          setRef={setRef}
          testID="email_input"
          placeholder="Email"
          keyboardType="email-address"
          autoComplete="email"
          style={{ input: { fontSize: 20 } }}
          autoCapitalize="none"
          autoCorrect={false}
          value={email}
          onChangeText={(text) => onChange({ ...value, email: text })}
          onSubmitEditing={onSubmit}
        />
      )}
    </>
  );
}
