import { StyleSheet, View } from 'react-native';
import { getFullName } from '#/accounts/getFullName';
import type { Comment } from '#/data/types';
import { device } from '#/platform/device';
import { Colors } from '#/ui/appKit/Colors';
import { Icon } from '#/ui/appKit/icons/Icon';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';
import { UserAvatar } from '#/ui/appKit/UserAvatar';
import { RichTextView } from '#/ui/richText/RichTextView';
import { getLongTimeDiff } from '#/ui/timeDiff';
import { SwipeableWrapper } from './SwipeableWrapper';

interface Props {
  comment: Comment;
  isLiked: boolean;
  isMyComment: boolean;
  like: () => void;
  unlike: () => void;
  deleteComment: () => void;
  goToUserProfile: (userID: string) => void;
  goToHashTagSpaceFeed: (hashTag: string) => void;
  enableHashTags: boolean;
  shouldEnlargeFont: boolean;
  totalLikes: string;
}

const SMALL = { size: 12, lineHeight: 16, color: Colors.Grey };

export function CommentPresentational(props: Props) {
  const { comment, isLiked, goToUserProfile } = props;
  const { creator } = comment;
  const font = props.shouldEnlargeFont
    ? { size: device.os === 'ios' ? 36 : 24, lineHeight: 42 }
    : { size: 14, lineHeight: 24 };
  const content = (
    <View style={styles.row} testID="comment">
      <UserAvatar
        profileUrl={creator.profileUrl}
        username={creator.username}
        onPress={() => goToUserProfile(creator.id)}
        disableDefault
        style={styles.avatar}
      />
      <View style={styles.body}>
        <Text bold size={14} lineHeight={18} color={Colors.Black} numberOfLines={1} style={styles.name}>
          {getFullName(creator.firstName, creator.lastName)}
        </Text>
        <Text {...SMALL} numberOfLines={1} style={styles.name}>
          @{creator.username}
        </Text>
        <View style={styles.text}>
          <RichTextView
            {...font}
            color={Colors.Black}
            mentions={comment.mentions}
            enableHashTags={props.enableHashTags}
            goToUserProfile={goToUserProfile}
            goToHashTagSpaceFeed={props.goToHashTagSpaceFeed}
          >
            {comment.text}
          </RichTextView>
        </View>
        <Text {...SMALL}>{getLongTimeDiff(comment.createdAt)} ago</Text>
      </View>
      <Touchable
        label={isLiked ? 'Unlike comment' : 'Like comment'}
        onPress={isLiked ? props.unlike : props.like}
        style={styles.like}
      >
        <Icon
          name={isLiked ? 'like-true' : 'like-false'}
          size={16}
          color={isLiked ? Colors.Pink : Colors.Grey}
        />
        <Text {...SMALL} textAlign="right">
          {props.totalLikes}
        </Text>
      </Touchable>
    </View>
  );
  return props.isMyComment ? (
    <SwipeableWrapper commentContent={content} deleteComment={props.deleteComment} />
  ) : (
    content
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'flex-start',
    gap: 12,
    paddingHorizontal: 24,
    paddingVertical: 12,
    backgroundColor: '#FAFAFA',
  },
  avatar: { width: 36, height: 36, borderRadius: 18 },
  body: { flex: 1 },
  name: { marginRight: 56 },
  text: { marginVertical: 4 },
  like: {
    position: 'absolute',
    top: 0,
    right: 0,
    minWidth: 64,
    height: 50,
    paddingTop: 13,
    paddingRight: 24,
    alignItems: 'flex-end',
    gap: 2,
  },
});
