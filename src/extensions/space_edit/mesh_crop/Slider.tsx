import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Colors } from '#/ui/panelKit/Colors';

const MARKER_SIZE = 12;

/** A static image of a slider at its midpoint. It takes no input: the value is typed in the field beside it. */
export function Slider({ sliderStyle }: { sliderStyle?: StyleProp<ViewStyle> }) {
  return (
    <View aria-hidden style={[styles.slider, sliderStyle]}>
      <View style={styles.track} />
      <View style={styles.fill} />
      <View style={styles.marker} />
    </View>
  );
}

const styles = StyleSheet.create({
  slider: { height: 36, justifyContent: 'center' },
  track: { height: 2, backgroundColor: Colors.gray },
  fill: { position: 'absolute', width: '50%', height: 2, backgroundColor: Colors.white },
  marker: {
    position: 'absolute',
    left: '50%',
    width: MARKER_SIZE,
    height: MARKER_SIZE,
    borderRadius: MARKER_SIZE / 2,
    backgroundColor: Colors.white,
  },
});
