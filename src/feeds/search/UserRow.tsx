import { memo } from 'react';
import { StyleSheet } from 'react-native';
import { getFullName } from '#/accounts/getFullName';
import type { User } from '#/data/types';
import { ToggleButton } from '#/ui/appKit/ToggleButton';
import { UserAvatar } from '#/ui/appKit/UserAvatar';
import { ResultRow } from './ResultRow';

interface Props {
  user: User;
  onPress: (user: User) => void;
  /** Without it there is no follow button, as in the signed-in user's own row. */
  onToggleFollow?: (user: User) => void;
  testID?: string;
  buttonTestID?: string;
}

/** A user in a list, with a follow button. */
export const UserRow = memo(function UserRow({ user, onPress, onToggleFollow, testID, buttonTestID }: Props) {
  return (
    <ResultRow
      testID={testID ?? `user_row_${user.username}`}
      image={<UserAvatar profileUrl={user.profileUrl} disableDefault style={styles.avatar} />}
      title={getFullName(user.firstName, user.lastName) || ' '}
      subtitle={`@${user.username ?? ''}`}
      onPress={() => onPress(user)}
    >
      {onToggleFollow && (
        <ToggleButton
          isActive={Boolean(user.mySubscriptionID)}
          activeLabel="FOLLOWING"
          inActiveLabel="FOLLOW"
          onToggle={() => onToggleFollow(user)}
          testID={buttonTestID ?? `follow_button_${user.username}`}
        />
      )}
    </ResultRow>
  );
});

const styles = StyleSheet.create({ avatar: { width: 48, height: 48, borderRadius: 24 } });
