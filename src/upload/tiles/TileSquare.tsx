/*
 * Draws a rounded square that clips its children, with an optional label laid over its lower part.
 * The square and the active button share one press handler, while the inactive label lets presses
 * through to the square. The label is a sibling of the touchable, so the clipping does not affect
 * it.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Colors } from '#/ui/appKit/Colors';
import { PrimaryButton } from '#/ui/appKit/PrimaryButton';
import { PrimaryButtonText } from '#/ui/appKit/PrimaryButtonText';
import { Touchable } from '#/ui/appKit/Touchable';

interface Props {
  size: number;
  /**
   * Also places the label: its bottom offset is radius / 2 - 2, so 32 gives 14.
   */
  radius?: number;
  /** The accessible name. */
  label: string;
  onPress?: () => void;
  /** Shown at the bottom, as a button or, when `isInactive`, as a grey label. */
  actionText?: string;
  /**
   * Changes the label alone; the square stays pressable.
   */
  isInactive?: boolean;
  testID?: string;
  children?: ReactNode;
}

/** The pressable rounded square of a tile. */
export function TileSquare({ size, radius = 32, label, onPress, actionText, ...props }: Props) {
  const square = { width: size, height: size };
  // The wrapper drops the press event. Without a handler it stays undefined and does not become a
  // function that does nothing.
  const press = onPress && (() => onPress());
  return (
    <View style={square}>
      <Touchable
        testID={props.testID}
        label={label}
        onPress={press}
        style={[styles.square, square, { borderRadius: radius }]}
      >
        {props.children}
      </Touchable>
      {!!actionText && (
        <View style={[styles.action, { bottom: radius / 2 - 2 }]}>
          {props.isInactive ? (
            <View style={[styles.pill, styles.inactive]}>
              <PrimaryButtonText text={actionText} />
            </View>
          ) : (
            <PrimaryButton small text={actionText} onPress={press} style={{ button: styles.pill }} />
          )}
        </View>
      )}
    </View>
  );
}

/**
 * The action row spans the full width, and `box-none` lets presses beside the pill reach the
 * square.
 */
const styles = StyleSheet.create({
  square: { overflow: 'hidden', backgroundColor: '#333333' },
  action: { position: 'absolute', left: 0, right: 0, alignItems: 'center', pointerEvents: 'box-none' },
  pill: { height: 36, borderRadius: 18, paddingHorizontal: 18, justifyContent: 'center' },
  inactive: { backgroundColor: Colors.Grey, pointerEvents: 'none' },
});
