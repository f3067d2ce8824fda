import { lazy, Suspense } from 'react';
import { View } from 'react-native';
import { InputStyles } from './InputStyles';
import type { PhoneInputFieldProps } from './PhoneInputField';

// What is known of the phone numbers of all countries weighs more than the rest of the kit, and few screens need it.
const Field = lazy(() => import('./PhoneInputField').then((file) => ({ default: file.PhoneInputField })));

/** A field for a phone number, formatted while it is typed. */
export function PhoneInput(props: PhoneInputFieldProps) {
  return (
    <Suspense fallback={<View style={[InputStyles.input, props.style]} />}>
      <Field {...props} />
    </Suspense>
  );
}
