import type { ApolloCache, TypedDocumentNode } from '@apollo/client';
import { Spaces, type SpacesReply, type SpacesVariables, SpacesWithTotalCount } from '../documents/spaces';
import type { SpaceUpdateInput } from '../inputs';
import type { Connection, Edge, PrivacyType, SpaceMin } from '../types';
import { privacyTypes } from './privacySettings';
import { privacyList, publishedList, unpublishedList } from './spaceLists';

type List = Connection<SpaceMin>;
type Address = { query: TypedDocumentNode<SpacesReply, SpacesVariables>; variables: SpacesVariables };

const read = (cache: ApolloCache, address: Address): List | null =>
  cache.readQuery(address)?.getSpaces ?? null;

const write = (cache: ApolloCache, address: Address, list: List): void => {
  cache.writeQuery({ ...address, data: { getSpaces: list } });
};

/** After an edit the edges stand elsewhere; the service takes a position for a cursor. */
const renumbered = (edges: Edge<SpaceMin>[]) =>
  edges.map((edge, index) => ({ ...edge, cursor: String(index) }));

const isSpace = (id: string) => (edge: Edge<SpaceMin>) => edge.node.id === id;
const isOther = (id: string) => (edge: Edge<SpaceMin>) => edge.node.id !== id;

/** A published space comes first again. */
function moveToFront(cache: ApolloCache, spaceID: string): void {
  const address = { query: Spaces, variables: publishedList };
  const list = read(cache, address);
  if (!list) return;
  const edges = [...list.edges.filter(isSpace(spaceID)), ...list.edges.filter(isOther(spaceID))];
  write(cache, address, { ...list, edges: renumbered(edges), totalCount: edges.length });
}

/** A published draft leaves the list of what is not published. */
function removeFromUnpublished(cache: ApolloCache, spaceID: string, creatorID: string): void {
  const address = { query: SpacesWithTotalCount, variables: unpublishedList(creatorID) };
  const list = read(cache, address);
  if (!list) return;
  const edges = list.edges.filter(isOther(spaceID));
  write(cache, address, { ...list, edges, totalCount: edges.length });
}

/** A space moves to the tab of its new privacy. */
function moveToPrivacy(cache: ApolloCache, spaceID: string, creatorID: string, privacy: PrivacyType): void {
  const others = Object.values(privacyTypes)
    .filter((other) => other !== privacy)
    .map((other) => ({ query: Spaces, variables: privacyList(creatorID, other) }))
    .map((address) => ({ address, list: read(cache, address) }));
  const moved = others.flatMap(({ list }) => list?.edges.filter(isSpace(spaceID)) ?? []).at(-1);
  if (!moved) return;

  const target = { query: SpacesWithTotalCount, variables: privacyList(creatorID, privacy) };
  const list = read(cache, target);
  for (const { address, list: other } of others) {
    if (other) write(cache, address, { ...other, edges: renumbered(other.edges.filter(isOther(spaceID))) });
  }
  if (!list) return;
  write(cache, target, { ...list, edges: [{ ...moved, node: { ...moved.node, privacy } }, ...list.edges] });
}

/** Moves an updated space between the lists that its creator sees. */
export function moveSpace(
  cache: ApolloCache,
  input: SpaceUpdateInput,
  creatorID: string,
  republishSpaceID?: string | null,
): void {
  const fields = Object.keys(input).length;
  if (republishSpaceID) moveToFront(cache, republishSpaceID);
  else if (fields === 2 && input.id && input.published) removeFromUnpublished(cache, input.id, creatorID);
  else if (input.id && input.privacy) moveToPrivacy(cache, input.id, creatorID, input.privacy);
}
