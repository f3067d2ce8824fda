import type { ApolloCache } from '@apollo/client';
import { messageOf } from '#/core/messageOf';
import { Spaces, type SpacesResponse, type SpacesVariables } from '../documents/spaces';
import type { SpaceMin } from '../types';

/** Replaces the space in the cached list. Returns the same data if it is not in the list. */
export function updateSpaces(cached: SpacesResponse, space: SpaceMin): SpacesResponse {
  const edges = cached.getSpaces?.edges ?? [];
  const found = edges.find((edge) => edge.node.id === space.id);
  if (!cached.getSpaces || !found) return cached;
  const updated = edges.map((edge) => (edge === found ? { ...edge, node: space } : edge));
  return { ...cached, getSpaces: { ...cached.getSpaces, edges: updated } };
}

export function updateSpacesCache(cache: ApolloCache, variables: SpacesVariables, space: SpaceMin): void {
  try {
    const cached = cache.readQuery({ query: Spaces, variables });
    if (!cached) throw new Error('the list is not cached');
    cache.writeQuery({ query: Spaces, variables, data: updateSpaces(cached, space) });
  } catch (error) {
    console.warn(`No cache found: ${messageOf(error)}`);
  }
}
