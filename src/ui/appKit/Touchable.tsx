import type { ReactNode } from 'react';
import {
  type AccessibilityState,
  type GestureResponderEvent,
  type StyleProp,
  TouchableOpacity,
  View,
  type ViewStyle,
} from 'react-native';
import { device } from '#/platform/device';
import { PRESS_ON_SPACE, selectedProps } from '../accessibilityProps';

export interface TouchableProps {
  onPress?: (event: GestureResponderEvent) => void;
  disabled?: boolean;
  /** Accessibility label. Not needed if the button shows text. */
  label?: string;
  state?: AccessibilityState;
  /** Extends the touch target to at least 44 points. */
  hitSlop?: number;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  children?: ReactNode;
}

/** Base pressable of the app kit. Dims while pressed. */
export function Touchable({
  onPress,
  disabled = false,
  label,
  state,
  hitSlop = 0,
  style,
  testID,
  children,
}: TouchableProps) {
  return (
    <TouchableOpacity
      accessibilityRole={state?.checked === undefined ? 'button' : 'checkbox'}
      accessibilityLabel={label}
      accessibilityState={{ disabled, ...state }}
      // React Native Web reads only the ARIA props.
      aria-busy={state?.busy}
      aria-checked={state?.checked}
      aria-expanded={state?.expanded}
      {...selectedProps(state?.selected)}
      {...(state?.checked !== undefined && PRESS_ON_SPACE)}
      activeOpacity={0.6}
      delayPressIn={0}
      hitSlop={hitSlop}
      onPress={onPress}
      disabled={disabled}
      style={style}
      testID={testID}
    >
      {/* On web, hit slop needs a real element to receive touches. */}
      {hitSlop > 0 && device.os === 'web' && (
        <View
          style={{ position: 'absolute', top: -hitSlop, bottom: -hitSlop, left: -hitSlop, right: -hitSlop }}
        />
      )}
      {children}
    </TouchableOpacity>
  );
}
