import { type StyleProp, StyleSheet, type TextStyle, type ViewStyle } from 'react-native';
import { Colors } from '#/ui/appKit/Colors';
import { DarkBadge } from '#/ui/appKit/DarkBadge';
import { Icon } from '#/ui/appKit/icons/Icon';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';

interface Props {
  name?: string | null;
  style?: { container?: StyleProp<ViewStyle>; icon?: StyleProp<ViewStyle>; text?: StyleProp<TextStyle> };
  iconColor?: string;
  onPress?(): void;
}

/** The name of the place where a space was captured. */
export function SpaceInfoPOIBadge({ name, style, iconColor = Colors.Purple, onPress }: Props) {
  if (!name) return null;
  const badge = (
    <DarkBadge style={[styles.badge, style?.container]}>
      <Icon name="pin" size={14} color={iconColor} style={[styles.icon, style?.icon]} />
      <Text
        compact
        bold
        lineHeight={15}
        color={Colors.White}
        numberOfLines={2}
        style={[styles.text, style?.text]}
      >
        {name}
      </Text>
    </DarkBadge>
  );
  if (!onPress) return badge;
  return (
    <Touchable hitSlop={6} onPress={() => onPress()} style={styles.button}>
      {badge}
    </Touchable>
  );
}

const styles = StyleSheet.create({
  button: { alignSelf: 'flex-start', maxWidth: '100%' },
  badge: { maxWidth: '100%' },
  icon: { marginRight: 5 },
  text: { flexShrink: 1 },
});
