import { type ReactNode, useState } from 'react';
import type { Analytics } from '#/core/types/Analytics';
import type { useCreateComment } from '#/data/comments/commentMutations';
import { focus } from '#/platform/focus';
import { uuid } from '#/platform/uuid';
import { ChannelLogger } from '#/runtime/logging/log';

const log = new ChannelLogger('Comments');

export interface CommentTarget {
  target: 'SPACE';
  /** The id of the commented object. */
  id: string;
  onCommentCreate: () => void;
  analytics: Analytics;
}

export interface CommentInputState {
  error: unknown;
  loading: boolean;
  text: string;
  editing: boolean;
  changeText: (text: string) => void;
  submitComment: () => void;
  startEditing: () => void;
  endEditing: () => void;
}

interface Props
  extends CommentTarget,
    Pick<ReturnType<typeof useCreateComment>, 'createComment' | 'error' | 'loading'> {
  children: (state: CommentInputState) => ReactNode;
}

/** Holds the unsent comment and posts it. */
export function CommentInputController(props: Props): ReactNode {
  const { target, id, onCommentCreate, analytics, createComment, error, loading, children } = props;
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

  return children({
    error,
    loading,
    text,
    editing,
    changeText: setText,
    submitComment,
    startEditing: () => setEditing(true),
    // The end of editing clears the text, which must survive a look at another window.
    endEditing: () => focus.isInField() || setEditing(false),
  });
}
