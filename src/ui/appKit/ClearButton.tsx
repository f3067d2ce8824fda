import type { StyleProp, ViewStyle } from 'react-native';
import { Colors } from './Colors';
import { Icon } from './icons/Icon';
import { Touchable } from './Touchable';

const BUTTON_STYLE: ViewStyle = {
  position: 'absolute',
  top: 12,
  right: 0,
  width: 24,
  height: 24,
  alignItems: 'center',
  justifyContent: 'center',
};

/** Clears the input it is attached to. */
export function ClearButton({ onPress, style }: { onPress?: () => void; style?: StyleProp<ViewStyle> }) {
  return (
    <Touchable label="Clear" hitSlop={10} onPress={() => onPress?.()} style={[BUTTON_STYLE, style]}>
      <Icon name="close" size={10} color={Colors.Pink} />
    </Touchable>
  );
}
