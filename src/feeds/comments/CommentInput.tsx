import { useContext } from 'react';
import { LoggedInContext } from '#/app/contexts/LoggedInContext';
import { useCreateComment } from '#/data/comments/commentMutations';
import { CommentInputController, type CommentTarget } from './CommentInputController';
import { CommentInputPresentational } from './CommentInputPresentational';

/** The bar in which the signed-in user writes a comment. */
export function CommentInput({
  keyboardVerticalOffset,
  ...target
}: CommentTarget & { keyboardVerticalOffset: number }) {
  const user = useContext(LoggedInContext);
  return (
    <CommentInputController {...target} {...useCreateComment({ user })}>
      {(state) => (
        <CommentInputPresentational
          {...state}
          user={user}
          analytics={target.analytics}
          keyboardVerticalOffset={keyboardVerticalOffset}
        />
      )}
    </CommentInputController>
  );
}
