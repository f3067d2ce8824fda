import type { ReactNode } from 'react';
import { editing, writeRecord } from '../client/records';
import { type ChangeResult, useChange } from '../client/useChange';
import { gql } from '../documents/gql';
import { SpaceCreate, SpaceDelete, SpaceRemix, Spaces, SpacesWithTotalCount } from '../documents/spaces';
import type { SpaceInput } from '../inputs';
import type { Connection, Edge, Payload, Space, SpaceBase, SpaceMin } from '../types';
import { pendingUploadList, processingList } from './spaceLists';

type CreateReply = { spaceCreate: Payload<Space> | null };
type DeleteReply = { spaceDelete: Payload<Space> | null };
type RemixReply = { remixSpace: Space | null };

const NEW_LIST: Connection<SpaceMin> = {
  __typename: 'SpaceConnection',
  edges: [],
  pageInfo: { __typename: 'PageInfo', hasPreviousPage: false, hasNextPage: true },
  totalCount: 0,
};

/** A new space as lists hold it. The response lacks two counts, without which the whole list could not be read. */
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
  /** Of the signed-in user. */
  userId: string | number;
  children: (args: {
    error: Error | undefined;
    loading: boolean;
    space: Space | undefined;
    spaceCreate: (variables: { input: SpaceInput }) => ChangeResult<CreateReply>;
  }) => ReactNode;
}

export function SpaceCreateContainer({ userId, children }: CreateProps): ReactNode {
  const { send, data, loading, error } = useChange(SpaceCreate);
  return children({
    error,
    loading,
    space: data?.spaceCreate?.node ?? undefined,
    spaceCreate: (variables) =>
      send({
        variables,
        update: editing<CreateReply>((cache, { spaceCreate }) => {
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

/** Marks a space as deleted at once, so that every list drops it. */
export function SpaceDeleteContainer({ space, children }: DeleteProps): ReactNode {
  const { send, data, loading, error, called } = useChange(SpaceDelete);
  return children({
    error,
    loading,
    called,
    space: data?.spaceDelete?.node ?? null,
    spaceDelete: async () => {
      await send({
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
        update: editing<DeleteReply>((cache, { spaceDelete }) => {
          if (!spaceDelete?.node) return;
          const { deletedAt } = spaceDelete.node;
          writeRecord(cache, `Space:${space.id}`, spaceDeletion, { __typename: 'Space', deletedAt });
        }),
      });
    },
  });
}

interface RemixProps {
  userId: string | number;
  /** Gives the id of the new space. */
  generateUUID: () => string;
  children: (args: {
    error: string | undefined;
    loading: boolean;
    space: Space | undefined;
    /** Takes the record of the space to remix, with the name of the new one set in it. */
    remixSpace: (parent: Pick<SpaceBase, 'id' | 'name' | 'roomName'>) => Promise<Space | null>;
  }) => ReactNode;
}

export function SpaceRemixContainer({ userId, generateUUID, children }: RemixProps): ReactNode {
  const { send, data, loading, error } = useChange(SpaceRemix);
  return children({
    error: error?.message,
    loading,
    space: data?.remixSpace ?? undefined,
    remixSpace: async ({ id, name, roomName }) => {
      const reply = await send({
        variables: { input: { id: generateUUID(), name, roomName, remixParentID: id, published: true } },
        update: editing<RemixReply>((cache, { remixSpace }) => {
          if (!remixSpace) return;
          const processing = { query: SpacesWithTotalCount, variables: processingList(String(userId)) };
          const list = cache.readQuery(processing)?.getSpaces ?? NEW_LIST;
          const edges = [...list.edges, newEdge(remixSpace)];
          const totalCount = (list.totalCount ?? 0) + 1;
          cache.writeQuery({ ...processing, data: { getSpaces: { ...list, edges, totalCount } } });
        }),
      });
      return reply.data?.remixSpace ?? null;
    },
  });
}
