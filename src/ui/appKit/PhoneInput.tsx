import { View } from 'react-native';
import { loadLater } from '../loadLater';
import { InputStyles } from './InputStyles';
import { Text } from './Text';
import { Touchable } from './Touchable';

/** Loaded lazily: the number metadata is larger than the kit. */
const loadField = () => import('./PhoneInputField');

/** Whether a number in E.164 format is complete. */
export const isPhoneNumber = async (e164: string): Promise<boolean> =>
  (await loadField()).isPhoneNumber(e164);

/** A phone number input that formats as the user types. */
export const PhoneInput = loadLater(() => loadField().then((file) => file.PhoneInputField), {
  loading: ({ style }) => <View style={[InputStyles.input, style]} />,
  offline: (retry, { style }) => (
    <Touchable onPress={retry} style={[InputStyles.input, { justifyContent: 'center' }, style]}>
      <Text size={14}>No Internet Connection. Tap to retry.</Text>
    </Touchable>
  ),
});
