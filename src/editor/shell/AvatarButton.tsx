import { useContext, useState } from 'react';
import { Pressable, StyleSheet, Switch } from 'react-native';
import { Colors } from '#/ui/panelKit/Colors';
import { KzText } from '#/ui/panelKit/KzText';
import { KzView } from '#/ui/panelKit/KzView';
import { SWITCH_COLORS } from '../presets/switchColors';
import { getExploreBarBackgroundStyle, SLOT_SIZE } from './exploreBarLayout';
import { type ExploreMode, ExploreModeCtx } from './exploreMode';

const PLACEMENTS: Record<ExploreMode, { top: number; left: number }> = {
  AR: { top: 60, left: 70 },
  None: { top: 120, left: 19 },
  MobileNative: { top: 120, left: 19 },
  MobileWeb: { top: 152 - SLOT_SIZE, left: 22 },
  DesktopMobile: { top: 132 - SLOT_SIZE, left: 22 },
  DesktopWeb: { top: 150 - SLOT_SIZE, left: 48 },
};

/** The switch that shows the user's avatar to the room. */
export function AvatarButton({ enableAvatar }: { enableAvatar(enabled: boolean): void }) {
  const { exploreMode } = useContext(ExploreModeCtx);
  const [isOn, setOn] = useState(false);
  const onValueChange = (value: boolean) => {
    setOn(value);
    enableAvatar(value);
  };
  return (
    <KzView
      stopEventPropagation
      pointerEvents="auto"
      style={[getExploreBarBackgroundStyle(exploreMode), styles.box, PLACEMENTS[exploreMode]]}
    >
      {/* The switch is small, so its whole box takes the tap. */}
      <Pressable accessible={false} tabIndex={-1} style={styles.target} onPress={() => onValueChange(!isOn)}>
        <Switch
          aria-label="Avatar"
          value={isOn}
          onValueChange={onValueChange}
          {...SWITCH_COLORS}
          style={styles.switch}
        />
        <KzText numberOfLines={1} style={[styles.label, !isOn && styles.off]}>
          Avatar
        </KzText>
      </Pressable>
    </KzView>
  );
}

const styles = StyleSheet.create({
  // Darker than the bar, because the small label must be legible against a bright sky.
  box: { position: 'absolute', backgroundColor: Colors.transparentBackground },
  target: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  switch: { transform: [{ scale: 0.7 }] },
  label: { fontSize: 11, lineHeight: 14 },
  off: { opacity: 0.85 },
});
