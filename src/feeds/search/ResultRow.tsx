import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Colors } from '#/ui/appKit/Colors';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';

interface Props {
  image: ReactNode;
  title: string;
  subtitle: string;
  onPress: () => void;
  testID?: string;
  /** A control at the right end, outside the pressable area. */
  children?: ReactNode;
}

export function ResultRow({ image, title, subtitle, onPress, testID, children }: Props) {
  return (
    <View style={styles.row}>
      <Touchable onPress={onPress} testID={testID} style={styles.pressable}>
        {image}
        <View style={styles.texts}>
          <Text bold size={14} lineHeight={20} color={Colors.Black} numberOfLines={1} ellipsizeMode="tail">
            {title}
          </Text>
          <Text size={12} lineHeight={18} color={Colors.Grey} numberOfLines={1}>
            {subtitle}
          </Text>
        </View>
      </Touchable>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 24 },
  pressable: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 16, paddingVertical: 12 },
  texts: { flex: 1 },
});
