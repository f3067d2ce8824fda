import { View } from 'react-native';
import { Text } from '#/ui/appKit/Text';
import { RED_TEXT } from './StepScreen';

/** What is wrong with the field above. The lines break where the column ends. */
export const FieldHint = ({ text }: { text?: string }) => (
  <View style={{ minHeight: 20, paddingTop: 4 }}>
    {text && (
      <Text size={14} lineHeight={18} color={RED_TEXT}>
        {text.replace('\n', ' ')}
      </Text>
    )}
  </View>
);
