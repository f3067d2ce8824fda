/*
 * Draws a fixed-size icon button: the touchable carries the label, test id and caller's style,
 * while the squircle inside it carries the look.
 */
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { Colors } from '#/ui/appKit/Colors';
import { Icon } from '#/ui/appKit/icons/Icon';
import type { IconName } from '#/ui/appKit/icons/Icons';
import { Squircle } from '#/ui/appKit/Squircle';
import { Touchable } from '#/ui/appKit/Touchable';

interface Props {
  icon: IconName;
  /** The accessible name. */
  label: string;
  radius?: number;
  /**
   * Called without arguments, because the wrapper below drops whatever the touchable passes.
   */
  onPress(): void;
  /**
   * Applies to the touchable around the face, so it can position the button but does not restyle
   * the white squircle.
   */
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

/** A white squircle with a purple icon. */
export function SquircleButton({ icon, label, radius = 14, onPress, style, testID }: Props) {
  return (
    <Touchable testID={testID} label={label} onPress={() => onPress()} style={style}>
      <Squircle radius={radius} style={styles.face}>
        <Icon name={icon} size={22} color={Colors.Purple} />
      </Squircle>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  face: {
    width: 48,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.White,
  },
});
