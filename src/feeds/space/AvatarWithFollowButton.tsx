import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import type { User } from '#/data/types';
import { Colors } from '#/ui/appKit/Colors';
import { GradientPill } from '#/ui/appKit/GradientPill';
import { Icon } from '#/ui/appKit/icons/Icon';
import { Touchable } from '#/ui/appKit/Touchable';
import { UserAvatar } from '#/ui/appKit/UserAvatar';

interface FollowProps {
  /** The signed-in user. */
  user: Pick<User, 'id'>;
  space: { creator: Pick<User, 'id' | 'username' | 'profileUrl' | 'mySubscriptionID'> };
  toggleSubscribe?(): void;
  /** Overrides the creator's record while a tap has not been sent yet. */
  following?: boolean;
  testID?: string;
}

/** Follows or unfollows the creator of a space. Renders nothing on the user's own space. */
export function FollowPill({
  user,
  space: { creator },
  toggleSubscribe,
  following = Boolean(creator.mySubscriptionID),
  testID,
  style,
}: FollowProps & { style?: StyleProp<ViewStyle> }) {
  if (!toggleSubscribe || String(creator.id) === String(user.id)) return null;
  return (
    <Touchable
      testID={testID && `${testID}_follow`}
      label={`${following ? 'Unfollow' : 'Follow'} ${creator.username ?? ''}`}
      onPress={() => toggleSubscribe()}
      style={style}
    >
      <GradientPill height={24}>
        <Icon name={following ? 'check-14' : 'add'} size={14} color={Colors.White} />
      </GradientPill>
    </Touchable>
  );
}

/** The creator's photo, with the follow pill on its lower edge. */
export function AvatarWithFollowButton({
  goToUserProfile,
  ...props
}: FollowProps & { goToUserProfile(): void }) {
  const { profileUrl, username } = props.space.creator;
  return (
    <View testID={props.testID} style={styles.block}>
      <Touchable label={`Profile of ${username ?? 'the creator'}`} onPress={() => goToUserProfile()}>
        <UserAvatar disableDefault profileUrl={profileUrl} style={styles.avatar} />
      </Touchable>
      <FollowPill {...props} style={styles.pill} />
    </View>
  );
}

const styles = StyleSheet.create({
  block: { width: 48, height: 68 },
  avatar: { width: 48, height: 48, borderRadius: 24, borderWidth: 1.5, borderColor: Colors.White },
  // The target extends sideways and down; upwards it would take taps from the photo.
  pill: { position: 'absolute', top: 36, width: 48, height: 36, alignItems: 'center' },
});
