import { StyleSheet, View } from 'react-native';
import { Colors } from '#/ui/appKit/Colors';
import { DarkBadge } from '#/ui/appKit/DarkBadge';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';
import { UserAvatar } from '#/ui/appKit/UserAvatar';
import { getTimeDiff } from '#/ui/timeDiff';
import { FollowPill } from './AvatarWithFollowButton';
import { exploresWord } from './SpaceInfoDetails';
import type { SpaceInfoViewProps } from './SpaceInfoViewProps';

const ONE_LINE = { compact: true, color: Colors.White, numberOfLines: 1, ellipsizeMode: 'middle' } as const;

/** The creator badge and the explores badge. */
export function SpaceInfoHeader({
  space,
  user,
  following,
  toggleSubscribe,
  goToUserProfile,
  testID,
  index,
}: SpaceInfoViewProps) {
  const { firstName, lastName, username, profileUrl } = space.creator;
  const explores = space.exploreCount ?? 0;
  const badgeID = `${testID}_other_profile_avatar_${index}`;
  return (
    <View style={styles.header}>
      <DarkBadge style={[styles.badge, styles.creatorBadge]}>
        <Touchable testID={badgeID} onPress={goToUserProfile} style={styles.creator}>
          <UserAvatar disableDefault profileUrl={profileUrl} style={styles.avatar} />
          <View style={styles.names}>
            <Text {...ONE_LINE} bold size={14} lineHeight={18}>
              {`${firstName ?? ''} ${lastName ?? ''}`}
            </Text>
            <Text
              {...ONE_LINE}
              testID={`${testID}_other_profile_username_${index}`}
              size={11}
              lineHeight={15}
            >
              {`@${username ?? 'username'} added ${getTimeDiff(space.createdAt)} ago`}
            </Text>
          </View>
        </Touchable>
        <FollowPill
          testID={badgeID}
          user={user}
          space={space}
          following={following}
          toggleSubscribe={toggleSubscribe}
          style={styles.follow}
        />
      </DarkBadge>
      <DarkBadge style={[styles.badge, styles.exploresBadge]}>
        <Text compact bold size={16} lineHeight={20} color={Colors.White}>
          {explores}
        </Text>
        <Text compact uppercase size={9} lineHeight={12} letterSpacing={0.8} color={Colors.White}>
          {exploresWord(explores)}
        </Text>
      </DarkBadge>
    </View>
  );
}

const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    gap: 8,
    marginTop: 24,
    marginHorizontal: 24,
    pointerEvents: 'box-none',
  },
  badge: { height: 60, borderRadius: 16 },
  creatorBadge: { flexShrink: 1, padding: 0 },
  exploresBadge: { flexDirection: 'column' },
  creator: {
    flexDirection: 'row',
    flexShrink: 1,
    alignItems: 'center',
    gap: 8,
    height: 60,
    paddingHorizontal: 10,
  },
  avatar: { width: 36, height: 36, borderRadius: 18 },
  names: { flexShrink: 1 },
  follow: { width: 44, height: 60, marginLeft: -10, alignItems: 'center', justifyContent: 'center' },
});
