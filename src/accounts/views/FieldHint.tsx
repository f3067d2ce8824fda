import { View } from 'react-native';
import { Text } from '#/ui/appKit/Text';
import { RED_TEXT } from './StepScreen';

/** The validation error of the field above. */
export const FieldHint = ({ text }: { text?: string }) => (
  <View style={{ minHeight: 20, paddingTop: 4 }}>
    {text && (
      <Text size={14} lineHeight={18} color={RED_TEXT}>
        {text.replace('\n', ' ')}
      </Text>
    )}
  </View>
);
