import { type StyleProp, StyleSheet, type TextStyle, View } from 'react-native';
import { Colors } from './Colors';
import { Text } from './Text';

export interface PrimaryButtonTextProps {
  text?: string;
  secondary?: boolean;
  largeText?: boolean;
  small?: boolean;
  style?: StyleProp<TextStyle>;
  testID?: string;
}

/** The label of the main button. */
export function PrimaryButtonText({
  text,
  secondary = false,
  largeText = false,
  small = false,
  style,
  testID,
}: PrimaryButtonTextProps) {
  const label = (
    <Text
      compact
      bold
      size={largeText ? 14 : 11}
      letterSpacing={largeText ? 3 : 2.2}
      lineHeight={17}
      color={secondary ? Colors.Purple : Colors.White}
      style={style}
      testID={testID}
    >
      {text}
    </Text>
  );
  return secondary ? <View style={[styles.pill, small && styles.smallPill]}>{label}</View> : label;
}

const styles = StyleSheet.create({
  pill: {
    flexGrow: 1,
    height: 56,
    borderRadius: 30,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.White,
    pointerEvents: 'none',
  },
  smallPill: { height: 44, borderRadius: 24 },
});
