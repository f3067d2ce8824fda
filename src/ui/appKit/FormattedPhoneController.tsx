import { type ReactNode, useState } from 'react';
import { phoneNumbers } from '#/platform/phoneNumber';

export interface FormattedPhoneControllerProps {
  /** The number to begin with. */
  value?: string;
  /** Gets the number as services know it. */
  onChangeText?: (e164: string) => void;
  children: (phone: { value: string; onChangeText(text: string): void }) => ReactNode;
}

/** Holds a phone number as users write it, and reports it as services know it. */
export function FormattedPhoneController({ value, onChangeText, children }: FormattedPhoneControllerProps) {
  const [shown, setShown] = useState(value ?? '');
  return children({
    value: shown,
    onChangeText(text) {
      const formatted = phoneNumbers.asTyped(text);
      setShown(formatted);
      onChangeText?.(phoneNumbers.toE164(formatted));
    },
  });
}
