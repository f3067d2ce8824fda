import { useContext, useState } from 'react';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import type { Analytics } from '#/core/types/Analytics';
import { useCreateComment } from '#/data/comments/commentChanges';
import { uuid } from '#/platform/uuid';
import { ChannelLogger } from '#/runtime/logging/log';
import { CommentInputPresentational } from './CommentInputPresentational';

const log = new ChannelLogger('Comments');

interface Props {
  target: 'SPACE';
  /** The id of the commented object. */
  id: string;
  onCommentCreate: () => void;
  analytics: Analytics;
  keyboardVerticalOffset: number;
}

/** Holds the unsent comment and posts it. */
export function CommentInput({ target, id, onCommentCreate, analytics, keyboardVerticalOffset }: Props) {
  const user = useContext(LoggedInContext);
  const { createComment, error, loading } = useCreateComment({ user });
  const [text, setText] = useState('');
  const [editing, setEditing] = useState(false);

  function submitComment() {
    const trimmed = text.trim();
    if (!trimmed) return;
    try {
      // A failed request also arrives as `error`.
      createComment({ input: { id: uuid.random(), target, objectID: id, text: trimmed } }).catch((failure) =>
        log.warn('Failed to post a comment', failure),
      );
      setText('');
      setEditing(false);
      analytics.logEvent('create_comment', { id, text: trimmed });
      onCommentCreate();
    } catch (failure) {
      log.error(`Error creating comment: ${failure}`);
    }
  }

  return (
    <CommentInputPresentational
      user={user}
      analytics={analytics}
      error={error}
      loading={loading}
      text={text}
      editing={editing}
      changeText={setText}
      submitComment={submitComment}
      startEditing={() => setEditing(true)}
      endEditing={() => setEditing(false)}
      keyboardVerticalOffset={keyboardVerticalOffset}
    />
  );
}
