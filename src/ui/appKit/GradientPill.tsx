import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import { Colors } from './Colors';
import { DiagonalGradient } from './DiagonalGradient';
import { Text } from './Text';

export interface GradientPillProps {
  height?: number;
  text?: string | number;
  style?: { pill?: StyleProp<ViewStyle>; text?: StyleProp<TextStyle> };
  pointerEvents?: ViewStyle['pointerEvents'];
  children?: ReactNode;
}

/** A small badge with the brand gradient, containing text or other children. */
export function GradientPill({
  height = 18,
  text,
  style,
  pointerEvents = 'auto',
  children,
}: GradientPillProps) {
  const shape = { height, minWidth: height, borderRadius: height / 2, pointerEvents };
  return (
    <View style={[styles.pill, shape, style?.pill]}>
      <DiagonalGradient />
      {text === undefined || text === '' ? (
        children
      ) : (
        <Text compact bold color={Colors.White} textAlign="center" style={[styles.text, style?.text]}>
          {text}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  pill: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  text: { top: 1, marginHorizontal: 4 },
});
