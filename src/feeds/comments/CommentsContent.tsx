import { useContext, useState } from 'react';
import { ScreenMemory, ScreenMemoryContext } from '#/core/ScreenMemory';
import { AnalyticsContext } from '#/core/telemetry/AnalyticsContext';
import { CommentInput } from './CommentInput';
import type { CommentsActions } from './CommentsController';
import { CommentsList } from './CommentsList';

interface Props extends CommentsActions {
  id: string;
  target: 'SPACE';
  keyboardVerticalOffset: number;
}

/** What the open comments drawer shows: the list, and the input below it. */
export function CommentsContent({ id, target, close, setRef, ...input }: Props) {
  const analytics = useContext(AnalyticsContext);
  const screen = useContext(ScreenMemoryContext);
  const [memory] = useState(() => {
    if (screen) screen.sheet ??= new ScreenMemory();
    return screen?.sheet;
  });
  return (
    <ScreenMemoryContext value={memory}>
      <CommentsList id={id} target={target} close={close} setRef={setRef} />
      <CommentInput id={id} target={target} analytics={analytics} {...input} />
    </ScreenMemoryContext>
  );
}
