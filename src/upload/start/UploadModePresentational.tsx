/*
 * Draws two tabs, New and Extension, that switch one boolean held by the caller. The component
 * keeps no state of its own: a press hands the tab's value to the setter, and the highlight moves
 * once the caller passes the new value back.
 */
import { Pressable, StyleSheet, View } from 'react-native';
import { PRESS_ON_SPACE } from '#/ui/accessibilityProps';
import { Colors } from '#/ui/appKit/Colors';
import { Text } from '#/ui/appKit/Text';
import type { UploadMode } from './SpaceUploadModeController';

type Props = Pick<UploadMode, 'uploadAsExtension' | 'setUploadAsExtension'>;

export function UploadModePresentational({ uploadAsExtension, setUploadAsExtension }: Props) {
  const tab = (label: string, isExtension: boolean) => {
    // Comparing the two booleans covers both tabs: with `uploadAsExtension` false, New gives false
    // === false and is selected, while Extension gives true === false and is not.
    const isSelected = isExtension === uploadAsExtension;
    return (
      <Pressable
        role="tab"
        {...PRESS_ON_SPACE}
        aria-selected={isSelected}
        onPress={() => setUploadAsExtension(isExtension)}
        style={[styles.tab, isSelected && styles.selected]}
      >
        <Text bold uppercase letterSpacing={1.5} color={isSelected ? Colors.Purple : Colors.Grey}>
          {label}
        </Text>
      </Pressable>
    );
  };
  return (
    <View role="tablist" style={styles.tabs}>
      {tab('New', false)}
      {tab('Extension', true)}
    </View>
  );
}

const styles = StyleSheet.create({
  tabs: { flexDirection: 'row', marginHorizontal: 24 },
  tab: {
    flex: 1,
    height: 52,
    alignItems: 'center',
    justifyContent: 'center',
    borderBottomWidth: 2,
    borderBottomColor: Colors.GreyLight,
  },
  selected: { borderBottomColor: Colors.Purple },
});
