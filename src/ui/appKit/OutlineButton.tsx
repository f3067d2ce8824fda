import type { ReactNode } from 'react';
import type { GestureResponderEvent, StyleProp, TextStyle, ViewStyle } from 'react-native';
import { Colors } from './Colors';
import { MIN_TOUCH_TARGET } from './minTouchTarget';
import { Text } from './Text';
import { Touchable } from './Touchable';

/** Subtracts the border width from the padding, so the border does not enlarge the button. */
export const calculatePadding = (space: number, borderWidth = 1) => space - borderWidth;

/** Rounds the ends of the button fully. */
export const calculateCircularBorderRadius = (lineHeight: number, paddingVertical: number, borderWidth = 1) =>
  (lineHeight + 2 * paddingVertical + 2 * borderWidth) / 2;

export interface OutlineButtonProps {
  onPress?: (event: GestureResponderEvent) => void;
  fontSize?: number;
  lineHeight: number;
  paddingHorizontal?: number;
  paddingVertical: number;
  letterSpacing?: number;
  uppercase?: boolean;
  borderWidth?: number;
  color?: string;
  style?: { button?: StyleProp<ViewStyle>; text?: StyleProp<TextStyle> };
  testID?: string;
  children?: ReactNode;
}

/** A low-emphasis button with an outline. */
export function OutlineButton({
  onPress,
  fontSize,
  lineHeight,
  paddingHorizontal,
  paddingVertical,
  letterSpacing = 0,
  uppercase = false,
  borderWidth = 1,
  color = Colors.Purple,
  style,
  testID = 'outline_button',
  children,
}: OutlineButtonProps) {
  const shape: ViewStyle = {
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: borderWidth || 1,
    borderColor: color,
    borderRadius: calculateCircularBorderRadius(lineHeight, paddingVertical, borderWidth),
  };
  if (paddingHorizontal) shape.paddingHorizontal = calculatePadding(paddingHorizontal, borderWidth);
  if (paddingVertical) shape.paddingVertical = calculatePadding(paddingVertical, borderWidth);
  return (
    <Touchable
      onPress={onPress}
      testID={testID}
      hitSlop={Math.max(0, (MIN_TOUCH_TARGET - lineHeight) / 2 - paddingVertical + borderWidth)}
      style={[shape, style?.button]}
    >
      <Text
        compact
        bold
        size={fontSize}
        lineHeight={lineHeight}
        letterSpacing={letterSpacing}
        color={color}
        uppercase={uppercase}
        style={style?.text}
      >
        {children}
      </Text>
    </Touchable>
  );
}
