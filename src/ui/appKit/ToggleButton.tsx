import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Colors } from './Colors';
import { Icon } from './icons/Icon';
import type { IconName } from './icons/Icons';
import { Text } from './Text';
import { Touchable } from './Touchable';

export interface ToggleButtonProps {
  onToggle?: () => void;
  isActive?: boolean;
  /** The state for screen readers. Defaults to `isActive`. */
  selected?: boolean;
  activeLabel?: string;
  inActiveLabel?: string;
  activeIcon?: IconName;
  inActiveIcon?: IconName;
  showIcons?: boolean;
  containerStyle?: StyleProp<ViewStyle>;
  /** Replaces the pill style rather than merging with it. */
  activeButtonStyle?: StyleProp<ViewStyle>;
  inActiveButtonStyle?: StyleProp<ViewStyle>;
  testID?: string;
}

/** A controlled on/off pill button. */
export function ToggleButton({
  onToggle,
  isActive = false,
  selected = isActive,
  activeLabel,
  inActiveLabel,
  activeIcon = 'check-14',
  inActiveIcon = 'add',
  showIcons = true,
  containerStyle = {},
  activeButtonStyle,
  inActiveButtonStyle,
  testID,
}: ToggleButtonProps) {
  const color = isActive ? Colors.Purple : Colors.White;
  const pill = isActive ? (activeButtonStyle ?? styles.active) : (inActiveButtonStyle ?? styles.inactive);
  return (
    <Touchable
      onPress={() => onToggle?.()}
      state={{ selected }}
      hitSlop={4}
      style={containerStyle}
      testID={testID}
    >
      <View style={pill}>
        {showIcons && <Icon name={isActive ? activeIcon : inActiveIcon} size={8} color={color} />}
        <Text
          compact
          bold
          uppercase
          size={10}
          lineHeight={10}
          numberOfLines={1}
          color={color}
          style={showIcons ? styles.besideIcon : styles.label}
        >
          {isActive ? activeLabel : inActiveLabel}
        </Text>
      </View>
    </Touchable>
  );
}

const pill: ViewStyle = {
  width: 97,
  height: 36,
  borderRadius: 30,
  borderWidth: 1,
  borderColor: Colors.Purple,
  flexDirection: 'row',
  alignItems: 'center',
  justifyContent: 'center',
};

const styles = StyleSheet.create({
  active: { ...pill, backgroundColor: Colors.White },
  inactive: { ...pill, backgroundColor: Colors.Purple },
  label: { top: 0.5 },
  besideIcon: { top: 0.5, marginLeft: 4 },
});
