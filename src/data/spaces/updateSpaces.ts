import type { ApolloCache } from '@apollo/client';
import { Spaces, type SpacesReply, type SpacesVariables } from '../documents/spaces';
import type { SpaceMin } from '../types';

/** Replaces the space in the cached list. Returns the same data if it is not in the list. */
export function updateSpaces(held: SpacesReply, space: SpaceMin): SpacesReply {
  const edges = held.getSpaces?.edges ?? [];
  const found = edges.find((edge) => edge.node.id === space.id);
  if (!held.getSpaces || !found) return held;
  const renewed = edges.map((edge) => (edge === found ? { ...edge, node: space } : edge));
  return { ...held, getSpaces: { ...held.getSpaces, edges: renewed } };
}

export function updateSpacesCache(cache: ApolloCache, variables: SpacesVariables, space: SpaceMin): void {
  try {
    const held = cache.readQuery({ query: Spaces, variables });
    if (!held) throw new Error('the list is not held');
    cache.writeQuery({ query: Spaces, variables, data: updateSpaces(held, space) });
  } catch (error) {
    console.warn(`No cache found: ${error instanceof Error ? error.message : error}`);
  }
}
