import { memo, type ReactNode } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, type ViewStyle } from 'react-native';
import { Touchable } from '../appKit/Touchable';
import { KzText } from './KzText';

export interface ScreenEdgeButtonProps {
  side: 'left' | 'right';
  onPress?: () => void;
  disabled?: boolean;
  text?: string;
  style?: { button?: StyleProp<ViewStyle>; text?: StyleProp<TextStyle> };
  /** Replaces the text. */
  children?: ReactNode;
}

/** A small button docked to a screen edge. */
export const ScreenEdgeButton = memo(function ScreenEdgeButton({
  side,
  onPress,
  disabled = false,
  text = '',
  style = {},
  children,
}: ScreenEdgeButtonProps) {
  return (
    <Touchable
      label={text || undefined}
      disabled={disabled}
      onPress={onPress}
      hitSlop={6}
      style={[styles.button, styles[side], style.button]}
    >
      {children ?? <KzText style={[styles.text, style.text]}>{text}</KzText>}
    </Touchable>
  );
});

const styles = StyleSheet.create({
  button: {
    position: 'absolute',
    bottom: 300,
    width: 74,
    height: 32,
    borderRadius: 8,
    justifyContent: 'center',
  },
  // The outer corners are hidden beyond the edge.
  left: { left: -10, alignItems: 'flex-end', paddingRight: 10 },
  right: { right: -10, alignItems: 'flex-start', paddingLeft: 10 },
  text: { fontSize: 14 },
});
