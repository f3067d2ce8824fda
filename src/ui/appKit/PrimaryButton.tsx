import type { ReactNode } from 'react';
import {
  type GestureResponderEvent,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { Colors } from './Colors';
import { DiagonalGradient } from './DiagonalGradient';
import { PrimaryButtonText } from './PrimaryButtonText';
import { Text } from './Text';
import { Touchable } from './Touchable';

export interface PrimaryButtonProps {
  text?: string;
  onPress?: (event: GestureResponderEvent) => void;
  disabled?: boolean;
  /** A white pill with a gradient border. */
  secondary?: boolean;
  small?: boolean;
  largeText?: boolean;
  noGradient?: boolean;
  /** The current step of a multi-step flow, shown as "1/2" before the label. */
  step?: number;
  totalSteps?: number;
  testID?: string;
  style?: {
    button?: StyleProp<ViewStyle>;
    text?: StyleProp<TextStyle>;
    stepContent?: StyleProp<ViewStyle>;
  };
  children?: ReactNode;
}

/** The primary action button of a screen. */
export function PrimaryButton({
  text,
  onPress,
  disabled = false,
  secondary = false,
  small = false,
  largeText = false,
  noGradient = false,
  step,
  totalSteps,
  testID = '',
  style,
  children,
}: PrimaryButtonProps) {
  return (
    <Touchable
      onPress={onPress}
      disabled={disabled}
      testID={text ? undefined : testID}
      style={[styles.button, small && styles.small, secondary && styles.ring, style?.button]}
    >
      {!noGradient && <DiagonalGradient pale={disabled} />}
      {!!step && !!totalSteps && (
        <View style={[styles.badge, style?.stepContent]}>
          <Text compact bold color={Colors.White}>
            {step}/{totalSteps}
          </Text>
        </View>
      )}
      {!!text && (
        <PrimaryButtonText
          text={text}
          secondary={secondary}
          largeText={largeText}
          small={small}
          testID={testID}
          style={style?.text}
        />
      )}
      {children}
    </Touchable>
  );
}

const styles = StyleSheet.create({
  button: {
    height: 60,
    borderRadius: 30,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
  },
  small: { height: 48, borderRadius: 24 },
  ring: { padding: 2 },
  badge: {
    height: 22,
    borderRadius: 11,
    marginRight: 24,
    paddingHorizontal: 8,
    justifyContent: 'center',
    backgroundColor: `${Colors.Purple}40`,
  },
});
