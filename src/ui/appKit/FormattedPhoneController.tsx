import { type ReactNode, useState } from 'react';
import { phoneNumbers } from '#/platform/phoneNumber';

export interface FormattedPhoneControllerProps {
  /** Initial phone number. */
  value?: string;
  /** Called with the number in E.164 format. */
  onChangeText?: (e164: string) => void;
  children: (phone: { value: string; onChangeText(text: string): void }) => ReactNode;
}

/** Keeps a phone number in display format and reports it in E.164 format. */
export function FormattedPhoneController({ value, onChangeText, children }: FormattedPhoneControllerProps) {
  const [displayValue, setDisplayValue] = useState(value ?? '');
  return children({
    value: displayValue,
    onChangeText(text) {
      const formatted = phoneNumbers.asTyped(text);
      setDisplayValue(formatted);
      onChangeText?.(phoneNumbers.toE164(formatted));
    },
  });
}
