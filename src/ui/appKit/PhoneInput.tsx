import { View } from 'react-native';
import { loadLater } from '../loadLater';
import { InputStyles } from './InputStyles';
import { Text } from './Text';
import { Touchable } from './Touchable';

/** A phone number input that formats as the user types. Loaded lazily: the number metadata is larger than the kit. */
export const PhoneInput = loadLater(() => import('./PhoneInputField').then((file) => file.PhoneInputField), {
  loading: ({ style }) => <View style={[InputStyles.input, style]} />,
  offline: (retry, { style }) => (
    <Touchable onPress={retry} style={[InputStyles.input, { justifyContent: 'center' }, style]}>
      <Text size={14}>No Internet Connection. Tap to retry.</Text>
    </Touchable>
  ),
});
