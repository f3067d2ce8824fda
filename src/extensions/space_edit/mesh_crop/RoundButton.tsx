import { StyleSheet } from 'react-native';
import { Colors } from '#/ui/panelKit/Colors';
import { ImageButton } from '#/ui/panelKit/ImageButton';
import { KzView } from '#/ui/panelKit/KzView';
import { DISABLED_OPACITY, iconPreset } from '../iconPreset';

interface Props {
  label: string;
  icon: string;
  disabled?: boolean;
  onPress(): void;
}

/** An icon button in a white ring. */
export function RoundButton({ label, icon, disabled, onPress }: Props) {
  return (
    <KzView style={[styles.ring, disabled && styles.disabled]}>
      <ImageButton
        altText={label}
        source={icon}
        preset={iconPreset(24)}
        disabled={disabled}
        onPress={onPress}
      />
    </KzView>
  );
}

const styles = StyleSheet.create({
  ring: { borderWidth: 2, borderRadius: 24, borderColor: Colors.white },
  disabled: { opacity: DISABLED_OPACITY },
});
