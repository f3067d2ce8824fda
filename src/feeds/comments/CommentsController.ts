import { type ReactNode, type Ref, useContext, useRef } from 'react';
import type { FlatList } from 'react-native';
import { ScreenMemoryContext } from '#/core/ScreenMemory';
import type { Comment } from '#/data/types';
import { keyboard } from '#/platform/keyboard';

export interface CommentsActions {
  close: () => void;
  /** Scrolls to the new comment. */
  onCommentCreate: () => void;
  setRef: Ref<FlatList<Comment>>;
}

interface Props {
  close: () => void;
  children: (actions: CommentsActions) => ReactNode;
}

/** Connects the comments drawer, its list and its input. */
export function CommentsController({ close, children }: Props): ReactNode {
  const list = useRef<FlatList<Comment>>(null);
  const memory = useContext(ScreenMemoryContext);
  return children({
    close() {
      keyboard.dismiss();
      // Reopened comments load again and start at the top.
      if (memory) memory.sheet = undefined;
      close();
    },
    onCommentCreate: () => list.current?.scrollToOffset({ offset: 0, animated: true }),
    setRef: list,
  });
}
