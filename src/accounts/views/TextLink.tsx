import type { StyleProp, ViewStyle } from 'react-native';
import { Colors } from '#/ui/appKit/Colors';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';

interface Props {
  text: string;
  onPress: () => void;
  disabled?: boolean;
  color?: string;
  testID?: string;
  style?: StyleProp<ViewStyle>;
}

/** A secondary action next to the main button. */
export function TextLink({ text, onPress, disabled, color = Colors.BluePurple, testID, style }: Props) {
  return (
    <Touchable onPress={onPress} disabled={disabled} testID={testID} style={[LINK, style]}>
      <Text bold size={16} lineHeight={20} color={color}>
        {text}
      </Text>
    </Touchable>
  );
}

const LINK: ViewStyle = { minHeight: 44, justifyContent: 'center', alignSelf: 'flex-start' };
