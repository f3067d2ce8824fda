import { View } from 'react-native';
import { Text } from '#/ui/appKit/Text';
import { RED_TEXT } from './StepScreen';

/** What is wrong with the field above. Its place is always there, so that nothing jumps. */
export const FieldHint = ({ text }: { text?: string }) => (
  <View style={{ minHeight: 40, paddingTop: 4 }}>
    {text && (
      <Text size={14} lineHeight={18} color={RED_TEXT}>
        {text}
      </Text>
    )}
  </View>
);
