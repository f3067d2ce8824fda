import type { OperationVariables } from '@apollo/client';
import type { ReactNode } from 'react';
import { errorOf, hasUserErrors, type RequestError } from '../client/errors';
import { cacheUpdater } from '../client/records';
import {
  type MutationOptions,
  type MutationPromise,
  type MutationState,
  useTypedMutation,
} from '../client/useTypedMutation';
import { containerOf } from '../containerOf';
import { CommentCreate, CommentDelete } from '../documents/comments';
import type { CommentInput } from '../schema';
import type { Comment, Payload, User } from '../types';
import { readCachedList, updateCachedComments } from './updateCachedComments';

type Viewer = Pick<User, 'id' | 'username' | 'profileUrl'> & Partial<User>;
type CreateResponse = { commentCreate: Payload<Comment> | null };
type DeleteResponse = { commentDelete: Payload<Comment> | null };
type CreateVariables = { input: CommentInput };
type DeleteVariables = { id: string };

interface Result<Data> {
  data: Data | undefined;
  loading: boolean;
  error: RequestError;
  comment: Comment | undefined;
}

function resultOf<Data, Variables extends OperationVariables>(
  { data, loading, error }: MutationState<Data, Variables>,
  payload: Payload<Comment> | null | undefined,
): Result<Data> {
  return { data, loading, error: errorOf(payload, error), comment: payload?.node ?? undefined };
}

/** Builds the optimistic comment. */
function createOptimisticComment(id: string, text: string, viewer: Viewer): Payload<Comment> {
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
    args: Result<CreateResponse> & {
      createComment: (
        options: MutationOptions<CreateResponse, CreateVariables>,
      ) => MutationPromise<CreateResponse>;
    },
  ) => ReactNode;
}

export function CommentCreateBaseContainer({ children }: CreateBaseProps): ReactNode {
  const mutation = useTypedMutation(CommentCreate);
  return children({ ...resultOf(mutation, mutation.data?.commentCreate), createComment: mutation.send });
}

interface CreateResult extends Result<CreateResponse> {
  createComment: (variables: CreateVariables) => MutationPromise<CreateResponse>;
}

/** Refetches the listed queries after each comment. */
export function CommentCreateContainer({
  refetchQueries = [],
  children,
}: {
  children: (args: CreateResult) => ReactNode;
  refetchQueries?: MutationOptions<CreateResponse, CreateVariables>['refetchQueries'];
}): ReactNode {
  const mutation = useTypedMutation(CommentCreate);
  return children({
    ...resultOf(mutation, mutation.data?.commentCreate),
    createComment: (variables) => mutation.send({ variables, refetchQueries }),
  });
}

/** Creates a comment with an optimistic update. */
export function useCreateComment({ user }: { user?: Viewer | null }): CreateResult {
  const mutation = useTypedMutation(CommentCreate);
  return {
    ...resultOf(mutation, mutation.data?.commentCreate),
    createComment: (variables) => {
      const { id, objectID, text } = variables.input;
      if (!id || !user?.id || user.username == null) {
        return Promise.reject(new Error('A comment needs an id and a signed-in user with a name.'));
      }
      return mutation.send({
        variables,
        optimisticResponse: { commentCreate: createOptimisticComment(id, text, user) },
        update: cacheUpdater<CreateResponse>((cache, { commentCreate }) => {
          const comment = commentCreate?.node;
          if (!comment || hasUserErrors(commentCreate)) return;
          const edge = { __typename: 'CommentEdge', cursor: '0', node: comment };
          // A comment that is sent again, since its response was lost, may have been loaded meanwhile.
          if (readCachedList(cache, objectID)?.edges.some(({ node }) => node.id === id)) return;
          updateCachedComments(cache, objectID, 1, (edges) => [edge, ...edges]);
        }),
      });
    },
  };
}

export const OptimisticCommentCreateContainer = containerOf(useCreateComment);

interface DeleteBaseProps {
  children: (
    args: Result<DeleteResponse> & {
      deleteComment: (
        options: MutationOptions<DeleteResponse, DeleteVariables>,
      ) => MutationPromise<DeleteResponse>;
    },
  ) => ReactNode;
}

export function CommentDeleteBaseContainer({ children }: DeleteBaseProps): ReactNode {
  const mutation = useTypedMutation(CommentDelete);
  return children({ ...resultOf(mutation, mutation.data?.commentDelete), deleteComment: mutation.send });
}

interface DeleteOptions {
  user?: Viewer | null;
}

type DeleteResult = Result<DeleteResponse> & {
  deleteComment: (variables: DeleteVariables, spaceID: string) => Promise<void>;
};

/** Deletes a comment with an optimistic update. */
export function useDeleteComment({ user }: DeleteOptions): DeleteResult {
  const mutation = useTypedMutation(CommentDelete);
  return {
    ...resultOf(mutation, mutation.data?.commentDelete),
    deleteComment: async (variables, spaceID) => {
      const { id } = variables;
      if (!id || !user) return;
      await mutation.send({
        variables,
        optimisticResponse: { commentDelete: createOptimisticComment(id, '', user) },
        update: cacheUpdater<DeleteResponse>((cache, { commentDelete }) => {
          if (!commentDelete || hasUserErrors(commentDelete)) return;
          updateCachedComments(cache, spaceID, -1, (edges) => edges.filter((edge) => edge.node.id !== id));
        }),
      });
    },
  };
}

export const OptimisticCommentDeleteContainer = containerOf(useDeleteComment);
