import { memo } from 'react';
import { StyleSheet, Text, type TextProps } from 'react-native';
import { PRESS_ON_ENTER } from '../accessibilityProps';
import { MAX_COMPACT_SCALE } from '../textSize';
import { Colors } from './Colors';
import { fontFamily } from './fontFamily';

export interface KzTextProps
  extends Pick<
    TextProps,
    'allowFontScaling' | 'numberOfLines' | 'testID' | 'style' | 'onPress' | 'children'
  > {
  shadow?: boolean;
  uppercase?: boolean;
  bold?: boolean;
}

export const KzText = memo(function KzText({
  shadow = false,
  uppercase = false,
  bold = false,
  allowFontScaling,
  numberOfLines,
  testID,
  style,
  onPress,
  children,
}: KzTextProps) {
  return (
    <Text
      style={[
        styles.base,
        shadow && styles.shadow,
        uppercase && styles.uppercase,
        bold && styles.bold,
        style,
      ]}
      allowFontScaling={allowFontScaling}
      maxFontSizeMultiplier={MAX_COMPACT_SCALE}
      numberOfLines={numberOfLines}
      testID={testID}
      onPress={onPress}
      role={onPress && 'link'}
      {...(onPress && PRESS_ON_ENTER)}
    >
      {children}
    </Text>
  );
});

const styles = StyleSheet.create({
  base: {
    color: Colors.white,
    fontFamily,
  },
  shadow: {
    textShadowColor: 'rgba(0,0,0,0.5)',
    textShadowOffset: { width: 0, height: 2 },
    textShadowRadius: 4,
  },
  uppercase: { textTransform: 'uppercase' },
  bold: { fontWeight: 'bold' },
});
