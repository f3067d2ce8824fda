import { useContext, useRef } from 'react';
import type { VirtualizedList } from 'react-native';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import type { Comment } from '#/data/types';
import { CommentInput } from './CommentInput';
import { CommentsList } from './CommentsList';

interface Props {
  id: string;
  target: 'SPACE';
  close: () => void;
  keyboardVerticalOffset: number;
}

/** What the open comments drawer shows: the list, and the input below it. */
export function CommentsContent({ id, target, close, keyboardVerticalOffset }: Props) {
  const analytics = useContext(AnalyticsContext);
  const list = useRef<VirtualizedList<Comment>>(null);
  return (
    <>
      <CommentsList id={id} target={target} close={close} setRef={list} />
      <CommentInput
        id={id}
        target={target}
        analytics={analytics}
        keyboardVerticalOffset={keyboardVerticalOffset}
        onCommentCreate={() => list.current?.scrollToOffset({ offset: 0, animated: true })}
      />
    </>
  );
}
