import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { Colors } from './Colors';
import { DiagonalGradient } from './DiagonalGradient';
import { Icon } from './icons/Icon';
import { Touchable } from './Touchable';
import { UserAvatar } from './UserAvatar';

export interface CameraToggleProps {
  visible?: boolean;
  small?: boolean;
  uploadingImage?: boolean;
  /** URL of the current photo. */
  defaultUri?: string;
  open?: () => void;
}

/** The user's photo. Pressing it replaces the photo. */
export function CameraToggle({
  visible = true,
  small = false,
  uploadingImage = false,
  defaultUri,
  open,
}: CameraToggleProps) {
  if (!visible) return null;
  const size = small ? 72 : 96;
  const badge = small ? 30 : 36;
  const circle = { width: size, height: size, borderRadius: size / 2 };
  if (uploadingImage) {
    return (
      <View style={[circle, styles.center]}>
        <ActivityIndicator accessibilityLabel="Uploading" size="small" color={Colors.Purple} />
      </View>
    );
  }
  return (
    <Touchable label="Choose a picture" onPress={() => open?.()} style={circle}>
      <UserAvatar disableDefault profileUrl={defaultUri} style={circle} />
      <View style={[styles.center, styles.badge, { width: badge, height: badge, borderRadius: badge / 2 }]}>
        <DiagonalGradient />
        <Icon name="photo" size={16} color={Colors.White} />
      </View>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  center: { alignItems: 'center', justifyContent: 'center' },
  badge: { position: 'absolute', right: 0, bottom: 0, overflow: 'hidden' },
});
