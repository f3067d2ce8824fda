import { useEffect, useRef, useState } from 'react';
import { Animated, type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import { LinearGradient } from '#/platform/gradient';
import { KzText } from '../mobile/KzText';
import { NATIVE_DRIVER } from './nativeDriver';
import { Touchable, type TouchableProps } from './Touchable';

const BACKGROUNDS = new Map([
  ['primary', '#390ED6'],
  ['secondary', '#5825B3'],
]);
const TEXT_COLORS = new Map([
  ['black', '#000'],
  ['white', '#FFF'],
]);
const GREY = '#333';
const GRADIENT = ['#361C73', '#582D7F'] as const;
const TOP_LEFT = { x: 0, y: 0 };
const BOTTOM_RIGHT = { x: 1, y: 1 };
const FADE_MS = 100;

export interface KzButtonProps {
  value?: string;
  onPress?: TouchableProps['onPress'];
  disabled?: boolean;
  testID?: string;
  /** "primary", "secondary" or a colour. Without one the button has a gradient that fades while disabled. */
  backgroundColor?: string;
  /** "black", "white" or a colour. */
  color?: string;
  width?: ViewStyle['width'];
  height?: ViewStyle['height'];
  fontSize?: number;
  fontWeight?: TextStyle['fontWeight'];
  position?: ViewStyle['position'];
  top?: ViewStyle['top'];
  bottom?: ViewStyle['bottom'];
  left?: ViewStyle['left'];
  right?: ViewStyle['right'];
  style?: StyleProp<ViewStyle>;
}

/** A wide text button. Size and colours are fixed on mount. */
export function KzButton({
  value,
  onPress,
  disabled = false,
  testID = '',
  backgroundColor,
  style,
  ...initialProps
}: KzButtonProps) {
  const [{ box, text }] = useState(() => {
    const { color = 'white', width = 200, height, fontSize = 18, fontWeight = 'bold' } = initialProps;
    const { position = 'relative', top, bottom, left, right } = initialProps;
    const fill = backgroundColor ? (BACKGROUNDS.get(backgroundColor) ?? backgroundColor) : GREY;
    return {
      box: { backgroundColor: fill, width, height, position, top, bottom, left, right },
      text: { color: TEXT_COLORS.get(color) ?? color, fontSize, fontWeight },
    };
  });

  const [opacity] = useState(() => new Animated.Value(disabled ? 0 : 1));
  const wasDisabled = useRef(disabled);
  useEffect(() => {
    if (wasDisabled.current === disabled) return;
    wasDisabled.current = disabled;
    const toValue = disabled ? 0 : 1;
    Animated.timing(opacity, { toValue, duration: FADE_MS, useNativeDriver: NATIVE_DRIVER }).start();
  }, [disabled, opacity]);

  return (
    <Touchable onPress={onPress} disabled={disabled} testID={testID} style={[styles.box, box, style]}>
      {!backgroundColor && (
        <View style={[styles.fill, styles.grey]}>
          <Animated.View style={[styles.fill, { opacity }]}>
            <LinearGradient colors={GRADIENT} start={TOP_LEFT} end={BOTTOM_RIGHT} style={styles.fill} />
          </Animated.View>
        </View>
      )}
      <KzText style={[styles.label, text]}>{value}</KzText>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  box: { alignItems: 'center', justifyContent: 'center', marginTop: 10, borderRadius: 4, overflow: 'hidden' },
  fill: { position: 'absolute', top: 0, bottom: 0, left: 0, right: 0 },
  grey: { backgroundColor: GREY },
  label: { marginVertical: 15 },
});
