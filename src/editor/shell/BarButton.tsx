import type { StyleProp, ViewStyle } from 'react-native';
import { assetUrl } from '#/core/config/assetUrl';
import { ImageButton } from '#/ui/panelKit/ImageButton';
import { KzView } from '#/ui/panelKit/KzView';
import type { Preset } from '#/ui/panelKit/presets';

/** How the explore bar styles its buttons. */
export interface BarSlotProps {
  getContainerStyle(visible: boolean): StyleProp<ViewStyle>;
  buttonStyleOverrides: Preset;
}

interface Props extends BarSlotProps {
  visible: boolean;
  label: string;
  iconPath: string;
  onPress(): void;
}

/** An icon button of the explore bar. When it is not visible, its empty slot keeps the gap. */
export function BarButton({
  visible,
  label,
  iconPath,
  onPress,
  getContainerStyle,
  buttonStyleOverrides,
}: Props) {
  return (
    <KzView style={getContainerStyle(visible)}>
      {visible && (
        <ImageButton
          altText={label}
          source={assetUrl(iconPath)}
          styleOverrides={buttonStyleOverrides}
          onPress={() => onPress()}
        />
      )}
    </KzView>
  );
}
