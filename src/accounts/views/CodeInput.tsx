import type { TextInput } from 'react-native';
import { COPIES } from '#/core/constants/COPIES';
import { DigitsInput } from './DigitsInput';

const GROUPS = ['•••', '•••'];
export const CODE_LENGTH = 6;

interface Props {
  value: string;
  onChange: (code: string) => void;
  onSubmit: () => void;
  setRef: (input: TextInput | null) => void;
}

/** The input for a one-time code, with autofill. */
export const CodeInput = (props: Props) => (
  <DigitsInput
    {...props}
    testID="code_input"
    label={COPIES.SIGNUP_CODE_PLACEHOLDER}
    autoComplete="one-time-code"
    groups={GROUPS}
  />
);
