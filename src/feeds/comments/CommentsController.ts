import { type ReactNode, type Ref, useRef } from 'react';
import type { VirtualizedList } from 'react-native';
import type { Comment } from '#/data/types';
import { keyboard } from '#/platform/keyboard';

export interface CommentsActions {
  close: () => void;
  /** Scrolls to the new comment. */
  onCommentCreate: () => void;
  setRef: Ref<VirtualizedList<Comment>>;
}

interface Props {
  close: () => void;
  children: (actions: CommentsActions) => ReactNode;
}

/** Connects the comments drawer, its list and its input. */
export function CommentsController({ close, children }: Props): ReactNode {
  const list = useRef<VirtualizedList<Comment>>(null);
  return children({
    close() {
      keyboard.dismiss();
      close();
    },
    onCommentCreate: () => list.current?.scrollToOffset({ offset: 0, animated: true }),
    setRef: list,
  });
}
