import type { OperationVariables } from '@apollo/client';
import type { ReactNode } from 'react';
import { errorOf, hasUserErrors, type RequestError } from '../client/errors';
import { editing } from '../client/records';
import { type Change, type ChangeOptions, type ChangeResult, useChange } from '../client/useChange';
import { containerOf } from '../containerOf';
import { CommentCreate, CommentDelete } from '../documents/comments';
import type { CommentInput } from '../inputs';
import type { Comment, Payload, User } from '../types';
import { editComments } from './editComments';

type Viewer = Pick<User, 'id' | 'username' | 'profileUrl'> & Partial<User>;
type CreateReply = { commentCreate: Payload<Comment> | null };
type DeleteReply = { commentDelete: Payload<Comment> | null };
type CreateVariables = { input: CommentInput };
type DeleteVariables = { id: string };

interface Result<Data> {
  data: Data | undefined;
  loading: boolean;
  error: RequestError;
  comment: Comment | undefined;
}

function resultOf<Data, Variables extends OperationVariables>(
  { data, loading, error }: Change<Data, Variables>,
  payload: Payload<Comment> | null | undefined,
): Result<Data> {
  return { data, loading, error: errorOf(payload, error), comment: payload?.node ?? undefined };
}

/** Builds the optimistic comment. */
function expectedComment(id: string, text: string, viewer: Viewer): Payload<Comment> {
  const now = new Date().toISOString();
  return {
    __typename: 'CommentPayload',
    id,
    userErrors: null,
    node: {
      __typename: 'Comment',
      id,
      creator: {
        __typename: 'User',
        id: String(viewer.id),
        username: viewer.username,
        profileUrl: viewer.profileUrl,
        firstName: viewer.firstName ?? null,
        lastName: viewer.lastName ?? null,
        mySubscriptionID: viewer.mySubscriptionID ?? null,
      },
      text,
      createdAt: now,
      updatedAt: now,
      myLikeID: null,
      likes: { __typename: 'LikeConnection', totalCount: 0 },
      mentions: [],
    },
  };
}

interface CreateBaseProps {
  children: (
    args: Result<CreateReply> & {
      createComment: (options: ChangeOptions<CreateReply, CreateVariables>) => ChangeResult<CreateReply>;
    },
  ) => ReactNode;
}

export function CommentCreateBaseContainer({ children }: CreateBaseProps): ReactNode {
  const change = useChange(CommentCreate);
  return children({ ...resultOf(change, change.data?.commentCreate), createComment: change.send });
}

interface CreateResult extends Result<CreateReply> {
  createComment: (variables: CreateVariables) => ChangeResult<CreateReply>;
}

/** Refetches the listed queries after each comment. */
export function CommentCreateContainer({
  refetchQueries = [],
  children,
}: {
  children: (args: CreateResult) => ReactNode;
  refetchQueries?: ChangeOptions<CreateReply, CreateVariables>['refetchQueries'];
}): ReactNode {
  const change = useChange(CommentCreate);
  return children({
    ...resultOf(change, change.data?.commentCreate),
    createComment: (variables) => change.send({ variables, refetchQueries }),
  });
}

/** Shows a new comment at once. */
export function useCreateComment({ user }: { user?: Viewer | null }): CreateResult {
  const change = useChange(CommentCreate);
  return {
    ...resultOf(change, change.data?.commentCreate),
    createComment: (variables) => {
      const { id, objectID, text } = variables.input;
      if (!id || !user?.id || user.username == null) {
        return Promise.reject(new Error('A comment needs an id and a signed-in user with a name.'));
      }
      return change.send({
        variables,
        optimisticResponse: { commentCreate: expectedComment(id, text, user) },
        update: editing<CreateReply>((cache, { commentCreate }) => {
          const comment = commentCreate?.node;
          if (!comment || hasUserErrors(commentCreate)) return;
          const edge = { __typename: 'CommentEdge', cursor: '0', node: comment };
          editComments(cache, objectID, 1, (edges) => [edge, ...edges]);
        }),
      });
    },
  };
}

export const OptimisticCommentCreateContainer = containerOf(useCreateComment);

interface DeleteBaseProps {
  children: (
    args: Result<DeleteReply> & {
      deleteComment: (options: ChangeOptions<DeleteReply, DeleteVariables>) => ChangeResult<DeleteReply>;
    },
  ) => ReactNode;
}

export function CommentDeleteBaseContainer({ children }: DeleteBaseProps): ReactNode {
  const change = useChange(CommentDelete);
  return children({ ...resultOf(change, change.data?.commentDelete), deleteComment: change.send });
}

interface DeleteOptions {
  user?: Viewer | null;
}

type DeleteResult = Result<DeleteReply> & {
  deleteComment: (variables: DeleteVariables, spaceID: string) => Promise<void>;
};

/** Hides a deleted comment at once. */
export function useDeleteComment({ user }: DeleteOptions): DeleteResult {
  const change = useChange(CommentDelete);
  return {
    ...resultOf(change, change.data?.commentDelete),
    deleteComment: async (variables, spaceID) => {
      const { id } = variables;
      if (!id || !user) return;
      await change.send({
        variables,
        optimisticResponse: { commentDelete: expectedComment(id, '', user) },
        update: editing<DeleteReply>((cache, { commentDelete }) => {
          if (!commentDelete || hasUserErrors(commentDelete)) return;
          editComments(cache, spaceID, -1, (edges) => edges.filter((edge) => edge.node.id !== id));
        }),
      });
    },
  };
}

export const OptimisticCommentDeleteContainer = containerOf(useDeleteComment);
