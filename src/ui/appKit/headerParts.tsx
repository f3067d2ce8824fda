import type { ReactNode } from 'react';
import { type GestureResponderEvent, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Colors } from './Colors';
import { GradientBar } from './GradientBar';
import { Icon } from './icons/Icon';
import type { IconName } from './icons/Icons';
import { SafeAreaView } from './SafeAreaView';
import { Text, type TextProps } from './Text';
import { Touchable } from './Touchable';
import { useWindowSize } from './useWindowSize';

const INSET = { top: 'always', bottom: 'never' } as const;

type Press = (event: GestureResponderEvent) => void;

export interface HeaderProps {
  title?: string;
  backCallback?: Press;
  /** Replaces the back button and its callback. */
  confirmText?: string;
  confirmCallback?: Press;
  closeCallback?: Press;
  /** Replaces the close icon. */
  closeText?: string;
  showProgress?: boolean;
  /** From 0 to 1. */
  percentFilled?: number;
  style?: StyleProp<ViewStyle>;
}

/** The bar below the status bar: left slot, title, right slot. */
export function Header({
  slotWidth,
  left,
  title,
  right,
  showProgress = false,
  percentFilled,
  style,
}: Pick<HeaderProps, 'showProgress' | 'percentFilled' | 'style'> & {
  slotWidth: number;
  left: ReactNode;
  title: ReactNode;
  right: ReactNode;
}) {
  const { width } = useWindowSize();
  return (
    <SafeAreaView forceInset={INSET} style={[styles.header, { width }, style]}>
      <View style={[styles.row, { width }]}>
        <View style={[styles.slot, { width: slotWidth }]}>{left}</View>
        {title}
        <View style={[styles.slot, styles.end, { width: slotWidth }]}>{right}</View>
      </View>
      {showProgress && !!percentFilled && (
        <GradientBar entireWidth={width} height={2} percentFilled={percentFilled} />
      )}
    </SafeAreaView>
  );
}

export function HeaderTitle({ children, testID, style }: Pick<TextProps, 'children' | 'testID' | 'style'>) {
  return (
    <Text
      heading={!!children}
      compact
      bold
      size={18}
      lineHeight={24}
      color={Colors.Purple}
      textAlign="center"
      numberOfLines={2}
      testID={testID}
      style={[styles.title, style]}
    >
      {children}
    </Text>
  );
}

export interface HeaderButtonProps {
  testID: string;
  onPress: Press;
  icon?: IconName;
  text?: string;
  /** Accessibility label, used when there is no text. */
  name: string;
  color?: string;
  uppercase?: boolean;
  style?: StyleProp<ViewStyle>;
}

export function HeaderButton({
  testID,
  onPress,
  icon,
  text,
  name,
  color = Colors.Black,
  uppercase,
  style,
}: HeaderButtonProps) {
  return (
    <Touchable label={text || name} testID={testID} onPress={onPress} style={[styles.button, style]}>
      {icon && <Icon name={icon} size={10} color={color} style={text ? styles.besideText : undefined} />}
      {!!text && (
        <Text compact bold uppercase={uppercase} size={12} lineHeight={15} color={color} numberOfLines={1}>
          {text}
        </Text>
      )}
    </Touchable>
  );
}

const styles = StyleSheet.create({
  header: { backgroundColor: Colors.White },
  // High enough for a title of two lines.
  row: { minHeight: 72, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  slot: { height: 48, flexDirection: 'row', alignItems: 'center' },
  end: { justifyContent: 'flex-end' },
  title: { flexShrink: 1, marginVertical: 12 },
  button: { height: 48, flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  besideText: { marginRight: 4 },
});
