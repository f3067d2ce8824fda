import { type ReactNode, useRef } from 'react';
import { cacheUpdater, writeRecord } from '../client/records';
import { type MutationPromise, useTypedMutation } from '../client/useTypedMutation';
import { gql } from '../documents/gql';
import { SpaceCreate, SpaceDelete, SpaceRemix, Spaces, SpacesWithTotalCount } from '../documents/spaces';
import type { SpaceInput } from '../schema';
import type { Connection, Edge, Payload, Space, SpaceBase, SpaceMin } from '../types';
import { pendingUploadList, processingList } from './spaceLists';

type CreateResponse = { spaceCreate: Payload<Space> | null };
type DeleteResponse = { spaceDelete: Payload<Space> | null };
type RemixResponse = { remixSpace: Space | null };

const NEW_LIST: Connection<SpaceMin> = {
  __typename: 'SpaceConnection',
  edges: [],
  pageInfo: { __typename: 'PageInfo', hasPreviousPage: false, hasNextPage: true },
  totalCount: 0,
};

/**
 * Converts a new space to a list item. The response lacks two counts, without which the cached list is unreadable.
 */
export const withEmptyCounts = (space: Space): SpaceMin => ({
  ...space,
  __typename: 'Space',
  spatialNotes: { __typename: 'SpatialNoteConnection', totalCount: 0 },
  remixes: { __typename: 'SpaceConnection', totalCount: 0 },
});

const newEdge = (space: Space): Edge<SpaceMin> => ({
  __typename: 'SpaceEdge',
  cursor: '',
  node: withEmptyCounts(space),
});

interface CreateProps {
  /** The signed-in user's id. */
  userId: string | number;
  children: (args: {
    error: Error | undefined;
    loading: boolean;
    space: Space | undefined;
    spaceCreate: (variables: { input: SpaceInput }) => MutationPromise<CreateResponse>;
  }) => ReactNode;
}

export function SpaceCreateContainer({ userId, children }: CreateProps): ReactNode {
  const { send, data, loading, error } = useTypedMutation(SpaceCreate);
  return children({
    error,
    loading,
    space: data?.spaceCreate?.node ?? undefined,
    spaceCreate: (variables) =>
      send({
        variables,
        update: cacheUpdater<CreateResponse>((cache, { spaceCreate }) => {
          if (!spaceCreate?.node) return;
          const pending = { query: Spaces, variables: pendingUploadList(String(userId)) };
          const list = cache.readQuery(pending)?.getSpaces ?? NEW_LIST;
          const edges = [...list.edges, newEdge(spaceCreate.node)];
          cache.writeQuery({ ...pending, data: { getSpaces: { ...list, edges } } });
        }),
      }),
  });
}

const spaceDeletion = gql<{ __typename: 'Space'; deletedAt: string | null }>(
  'fragment mySpace on Space { __typename deletedAt }',
);

interface DeleteProps {
  space: SpaceBase;
  children: (args: {
    error: Error | undefined;
    loading: boolean;
    called: boolean;
    space: Space | null;
    spaceDelete: () => Promise<void>;
  }) => ReactNode;
}

/** Optimistically marks a space as deleted, which removes it from every list. */
export function SpaceDeleteContainer({ space, children }: DeleteProps): ReactNode {
  const { send, data, loading, error, called } = useTypedMutation(SpaceDelete);
  return children({
    error,
    loading,
    called,
    space: data?.spaceDelete?.node ?? null,
    spaceDelete: async () => {
      const response = await send({
        variables: { id: space.id },
        optimisticResponse: {
          spaceDelete: {
            __typename: 'SpacePayload',
            node: {
              ...space,
              comments: { edges: [], ...space.comments },
              likes: { edges: [], ...space.likes },
              deletedAt: 'optimisticDeletedAt',
            },
            userErrors: null,
          },
        },
        update: cacheUpdater<DeleteResponse>((cache, { spaceDelete }) => {
          if (!spaceDelete?.node) return;
          const { deletedAt } = spaceDelete.node;
          writeRecord(cache, `Space:${space.id}`, spaceDeletion, { __typename: 'Space', deletedAt });
        }),
      });
      const { node, userErrors } = response.data?.spaceDelete ?? {};
      if (!node) throw new Error(userErrors?.[0]?.message ?? 'The service did not delete the space.');
    },
  });
}

interface RemixProps {
  userId: string | number;
  /** Generates the id of the new space. */
  generateUUID: () => string;
  children: (args: {
    error: string | undefined;
    loading: boolean;
    space: Space | undefined;
    /** Takes the parent space, with `name` set to the remix's name. */
    remixSpace: (parent: Pick<SpaceBase, 'id' | 'name' | 'roomName'>) => Promise<Space | null>;
  }) => ReactNode;
}

export function SpaceRemixContainer({ userId, generateUUID, children }: RemixProps): ReactNode {
  const { send, data, loading, error } = useTypedMutation(SpaceRemix);
  // Kept after a failure: with the same id, a remix whose response was lost is not created twice.
  const unconfirmed = useRef(new Map<string, string>());
  return children({
    error: error?.message,
    loading,
    space: data?.remixSpace ?? undefined,
    remixSpace: async ({ id, name, roomName }) => {
      const remixID = unconfirmed.current.get(id) ?? generateUUID();
      unconfirmed.current.set(id, remixID);
      const response = await send({
        variables: { input: { id: remixID, name, roomName, remixParentID: id, published: true } },
        update: cacheUpdater<RemixResponse>((cache, { remixSpace }) => {
          if (!remixSpace) return;
          const processing = { query: SpacesWithTotalCount, variables: processingList(String(userId)) };
          const list = cache.readQuery(processing)?.getSpaces ?? NEW_LIST;
          const edges = [...list.edges, newEdge(remixSpace)];
          const totalCount = (list.totalCount ?? 0) + 1;
          cache.writeQuery({ ...processing, data: { getSpaces: { ...list, edges, totalCount } } });
        }),
      });
      unconfirmed.current.delete(id);
      return response.data?.remixSpace ?? null;
    },
  });
}
