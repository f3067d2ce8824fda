import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Colors } from './Colors';
import { Text } from './Text';
import { Touchable } from './Touchable';

export interface SwitchButtonProps {
  leftText?: string;
  rightText?: string;
  onLeftLabel?: boolean;
  onToggle?: () => void;
  containerStyle?: StyleProp<ViewStyle>;
}

/** A switch between two options. */
export function SwitchButton({
  leftText,
  rightText,
  onLeftLabel = false,
  onToggle,
  containerStyle,
}: SwitchButtonProps) {
  const segment = (text: string | undefined, selected: boolean) => (
    <Touchable
      onPress={() => onToggle?.()}
      state={{ selected }}
      style={[styles.segment, selected && styles.selected]}
    >
      <Text compact regular size={14} lineHeight={24} color={selected ? Colors.White : Colors.Grey}>
        {text}
      </Text>
    </Touchable>
  );
  return (
    <View style={containerStyle}>
      <View style={styles.row}>
        {segment(leftText, onLeftLabel)}
        {segment(rightText, !onLeftLabel)}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignSelf: 'center',
    borderWidth: 1,
    borderRadius: 16,
    borderColor: Colors.GreyMediumLight,
  },
  segment: {
    width: 120.37,
    height: 48,
    borderRadius: 16,
    borderWidth: 1,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.White,
    borderColor: Colors.White,
  },
  selected: { backgroundColor: Colors.Purple, borderColor: Colors.Purple },
});
