import { Animated, StyleSheet } from 'react-native';
import type { UserProfileInfo } from '#/data/types';
import { Colors } from '#/ui/appKit/Colors';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';
import { useEntryAnimation } from './useEntryAnimation';

function Count({ count, text, ...props }: { count: number; text: string; testID: string; onPress(): void }) {
  return (
    <Touchable {...props} style={styles.count}>
      <Text compact bold size={28} lineHeight={34} color={Colors.White}>
        {count}
      </Text>
      <Text compact bold size={11} letterSpacing={1.5} lineHeight={16} color={Colors.White}>
        {text}
      </Text>
    </Touchable>
  );
}

interface Props {
  user: UserProfileInfo;
  goToFollowerScreen(onFollowers: boolean, user: UserProfileInfo): void;
}

/** The two follow counts, on either side of the profile photo. */
export function FollowersFollowingRow({ user, goToFollowerScreen }: Props) {
  const followers = user.followers.totalCount;
  return (
    <Animated.View style={[styles.row, useEntryAnimation()?.counts]}>
      <Count
        testID="follower_button"
        count={followers}
        text={followers === 1 ? 'FOLLOWER' : 'FOLLOWERS'}
        onPress={() => goToFollowerScreen(true, user)}
      />
      <Count
        testID="following_button"
        count={user.following.totalCount}
        text="FOLLOWING"
        onPress={() => goToFollowerScreen(false, user)}
      />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  row: { position: 'absolute', top: 17, left: 0, right: 0, flexDirection: 'row', gap: 120 },
  count: { flex: 1, alignItems: 'center', paddingVertical: 8 },
});
