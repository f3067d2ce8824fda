import {
  ActivityIndicator,
  Animated,
  type GestureResponderEvent,
  type StyleProp,
  StyleSheet,
  type ViewStyle,
} from 'react-native';
import { secureImageUrl } from '#/core/config/secureImageUrl';
import { useImageFailure } from '../useImageFailure';
import { Colors } from './Colors';
import defaultProfile from './defaultProfile.png';
import { MIN_TOUCH_TARGET } from './minTouchTarget';
import { Touchable } from './Touchable';

const SIZE = 60;

export interface UserAvatarProps {
  profileUrl?: string | null;
  /** Whose profile the press opens, for screen readers. */
  username?: string | null;
  onPress?: (event: GestureResponderEvent) => void;
  loading?: boolean;
  /** Skips the default styles and applies only `style`. */
  disableDefault?: boolean;
  /** May hold animated values. */
  style?: Animated.WithAnimatedValue<StyleProp<ViewStyle>>;
  testID?: string;
}

/** A user's avatar image. */
export function UserAvatar({
  profileUrl,
  username,
  onPress,
  loading = false,
  disableDefault = false,
  style = {},
  testID,
}: UserAvatarProps) {
  const uri = profileUrl ? secureImageUrl(profileUrl) : undefined;
  const { failed, onError } = useImageFailure(uri);
  const avatarStyle = [!disableDefault && styles.circle, style];
  const avatar = loading ? (
    <Animated.View style={avatarStyle}>
      <ActivityIndicator aria-label="Loading" size="small" color={Colors.BlueLight} />
    </Animated.View>
  ) : (
    <Animated.Image
      accessibilityLabel="Profile picture"
      source={uri && !failed ? { uri } : defaultProfile}
      resizeMode="cover"
      onError={onError}
      style={avatarStyle as never}
    />
  );
  if (!onPress) return avatar;
  const { width } = StyleSheet.flatten(avatarStyle as StyleProp<ViewStyle>);
  const hitSlop = typeof width === 'number' ? Math.max(0, (MIN_TOUCH_TARGET - width) / 2) : 0;
  return (
    <Touchable
      label={username ? `Profile of ${username}` : 'Profile'}
      hitSlop={hitSlop}
      testID={testID}
      onPress={onPress}
    >
      {avatar}
    </Touchable>
  );
}

const styles = StyleSheet.create({
  circle: {
    width: SIZE,
    height: SIZE,
    borderRadius: SIZE / 2,
    borderWidth: 1,
    borderColor: '#666FF5',
    backgroundColor: '#FFF',
    alignItems: 'center',
    justifyContent: 'center',
  },
});
