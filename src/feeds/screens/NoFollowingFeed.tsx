import { StyleSheet, View } from 'react-native';
import { Colors } from '#/ui/appKit/Colors';
import { PrimaryButton } from '#/ui/appKit/PrimaryButton';
import { Squircle } from '#/ui/appKit/Squircle';
import { PanelMessage } from '../space/OfflineFeedPlaceholder';

/** The empty state of the following feed. */
export function NoFollowingFeed({
  height,
  onTapInviteFriends,
}: {
  height: number;
  onTapInviteFriends(): void;
}) {
  return (
    <Squircle topLarge>
      <View testID="no_following_space_feed" style={[styles.panel, { height }]}>
        <PanelMessage
          title="Spaces by people you follow"
          text="When you follow people, you’ll see their spaces here."
        />
        <PrimaryButton small text="INVITE FRIENDS" onPress={onTapInviteFriends} style={BUTTON} />
      </View>
    </Squircle>
  );
}

const styles = StyleSheet.create({
  panel: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: 28,
    padding: 48,
    backgroundColor: Colors.BlackTrue,
  },
  button: { paddingHorizontal: 32 },
});

const BUTTON = { button: styles.button };
