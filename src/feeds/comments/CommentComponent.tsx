import { memo, useContext } from 'react';
import { PlenoroNavigatorContext } from '#/app/actions/PlenoroNavigatorContext';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import { slideTransitions } from '#/app/navigation/slideTransitions';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import { useDeleteComment } from '#/data/comments/commentMutations';
import { useCreateLike, useDeleteLike } from '#/data/likes/likeContainers';
import { OPTIMISTIC_UNLIKE_ID } from '#/data/likes/optimisticLikeIDs';
import type { Comment } from '#/data/types';
import { ChannelLogger } from '#/runtime/logging/log';
import { CommentPresentational } from './CommentPresentational';
import { CommentPresentationController } from './CommentPresentationController';

const log = new ChannelLogger('Comments');

/** One comment with its actions. `id` is the id of the space. */
export const CommentComponent = memo(function CommentComponent({
  comment,
  id,
}: {
  comment: Comment;
  id: string;
}) {
  const user = useContext(LoggedInContext);
  const analytics = useContext(AnalyticsContext);
  const { goToUserProfile, goToHashTagSpaceFeed } = useContext(PlenoroNavigatorContext);
  const { enableAnimatedScreens, enableHashTags } = useContext(FlagsContext).settings;
  const { createLike } = useCreateLike({ creator: user });
  const { deleteLike } = useDeleteLike();
  const { deleteComment } = useDeleteComment({ user });
  const transition = slideTransitions(enableAnimatedScreens).left;

  // The data layer rolls back a rejected change; no error is shown.
  const action = (event: string, send: () => Promise<unknown>) => () => {
    analytics.logEvent(event, { comment: comment.id, post: id });
    send().catch((error) => log.info(`${event} was refused`, error));
  };

  return (
    <CommentPresentationController comment={comment}>
      {({ shouldEnlargeFont, totalLikesString }) => (
        <CommentPresentational
          comment={comment}
          isLiked={Boolean(comment.myLikeID) && comment.myLikeID !== OPTIMISTIC_UNLIKE_ID}
          isMyComment={user.id === comment.creator.id}
          like={action('like_comment', () => createLike(comment))}
          unlike={action('unlike_comment', () => deleteLike(comment))}
          deleteComment={action('delete_comment', () => deleteComment({ id: comment.id }, id))}
          goToUserProfile={(userID) => goToUserProfile(userID, transition)}
          goToHashTagSpaceFeed={(hashTag) => {
            analytics.logEvent('selected_hashtag_from_comment', { hashTag });
            goToHashTagSpaceFeed(hashTag, transition);
          }}
          enableHashTags={enableHashTags}
          shouldEnlargeFont={shouldEnlargeFont}
          totalLikes={totalLikesString}
        />
      )}
    </CommentPresentationController>
  );
});
