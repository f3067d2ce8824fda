import { useContext, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { OXLMinimapView, OxlView } from '#/platform/ar';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { Icon } from '#/ui/appKit/icons/Icon';
import type { IconName } from '#/ui/appKit/icons/Icons';
import { Touchable } from '#/ui/appKit/Touchable';

/** Leaves the scan's points and the minimap easy to see. */
const DARKNESS = 0.6;

/** The minimap to the left of the record button, and the switches for it and for the brightness to its right. */
export function CaptureTools() {
  const { width } = useContext(DimensionsContext);
  const [hasMinimap, setMinimap] = useState(true);
  const [isDimmed, setDimmed] = useState(false);

  useEffect(() => {
    if (!isDimmed) return;
    OxlView.setDarkness(DARKNESS);
    return () => OxlView.setDarkness(0);
  }, [isDimmed]);

  return (
    <View style={styles.row}>
      <View>{hasMinimap && <Minimap size={Math.min(124, width * 0.31)} />}</View>
      <View style={styles.switches}>
        <Switch
          testID="minimap_button"
          label="Minimap"
          icon="map"
          isOn={hasMinimap}
          onPress={() => setMinimap(!hasMinimap)}
        />
        <Switch
          testID="brightness_button"
          label="Dim the camera image"
          icon="brightness"
          isOn={isDimmed}
          onPress={() => setDimmed(!isDimmed)}
        />
      </View>
    </View>
  );
}

function Minimap({ size }: { size: number }) {
  return (
    <View
      testID="minimap"
      role="img"
      aria-label="Map of what you have recorded"
      style={[styles.minimap, { width: size, height: size, borderRadius: size / 2 }]}
    >
      <OXLMinimapView style={StyleSheet.absoluteFill} />
    </View>
  );
}

interface SwitchProps {
  testID: string;
  label: string;
  icon: IconName;
  isOn: boolean;
  onPress: () => void;
}

function Switch({ testID, label, icon, isOn, onPress }: SwitchProps) {
  return (
    <Touchable
      testID={testID}
      label={label}
      state={{ selected: isOn }}
      onPress={onPress}
      style={[styles.switch, isOn && styles.on]}
    >
      <Icon name={icon} size={22} color={Colors.White} />
    </Touchable>
  );
}

const styles = StyleSheet.create({
  row: {
    ...StyleSheet.absoluteFill,
    paddingHorizontal: 14,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    pointerEvents: 'box-none',
  },
  minimap: { overflow: 'hidden', backgroundColor: 'rgba(9, 16, 43, 0.62)', pointerEvents: 'none' },
  switches: { flexDirection: 'row', gap: 10 },
  switch: {
    width: 44,
    height: 44,
    borderRadius: 22,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(9, 16, 43, 0.5)',
  },
  on: { backgroundColor: Colors.Purple },
});
