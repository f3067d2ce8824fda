import { StyleSheet, View } from 'react-native';
import { Colors } from '#/ui/appKit/Colors';
import { GradientPill } from '#/ui/appKit/GradientPill';
import { Text } from '#/ui/appKit/Text';

export const SECTION_HEADER_HEIGHT = 36;

export function ProfileSectionHeader({ mainText, pillText }: { mainText: string; pillText?: number }) {
  return (
    <View style={styles.row}>
      <Text bold size={18} lineHeight={24} color={Colors.Purple}>
        {mainText}
      </Text>
      {pillText !== undefined && <GradientPill height={24} text={pillText} />}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    height: SECTION_HEADER_HEIGHT,
    paddingBottom: 12,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
  },
});
