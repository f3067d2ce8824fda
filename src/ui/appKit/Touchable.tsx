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

export interface TouchableProps {
  onPress?: (event: GestureResponderEvent) => void;
  disabled?: boolean;
  /** What a screen reader says. A button that shows a text needs none. */
  label?: string;
  state?: AccessibilityState;
  /** How far outside its box the button still feels a finger: a target has at least 44 points. */
  reach?: number;
  style?: StyleProp<ViewStyle>;
  testID?: string;
  children?: ReactNode;
}

/** Whatever can be pressed in the app kit: it dims under the finger. */
export function Touchable({
  onPress,
  disabled = false,
  label,
  state,
  reach = 0,
  style,
  testID,
  children,
}: TouchableProps) {
  return (
    <TouchableOpacity
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ disabled, ...state }}
      activeOpacity={0.6}
      delayPressIn={0}
      hitSlop={reach}
      onPress={onPress}
      disabled={disabled}
      style={style}
      testID={testID}
    >
      {/* A browser feels the finger only where something lies. */}
      {reach > 0 && device.os === 'web' && (
        <View style={{ position: 'absolute', top: -reach, bottom: -reach, left: -reach, right: -reach }} />
      )}
      {children}
    </TouchableOpacity>
  );
}
