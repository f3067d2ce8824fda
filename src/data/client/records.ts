import type { ApolloCache } from '@apollo/client';
import { type DocumentNode, Kind } from 'graphql';
import { ChannelLogger } from '#/runtime/logging/log';
import { type Fragment, gql } from '../documents/gql';

const log = new ChannelLogger('GraphQL');

function nameOf({ definitions: [definition] }: DocumentNode): string | undefined {
  return definition?.kind === Kind.FRAGMENT_DEFINITION ? definition.name.value : undefined;
}

/** Reads a record by cache id ("Type:id"). Returns null if it is absent or lacks a fragment field. */
export const readRecord = <Data>(cache: ApolloCache, id: string, fragment: Fragment<Data>): Data | null =>
  cache.readFragment({ id, fragment, fragmentName: nameOf(fragment) } as never) as Data | null;

export function writeRecord<Data>(
  cache: ApolloCache,
  id: string,
  fragment: Fragment<Data>,
  data: Data,
): void {
  cache.writeFragment({ id, fragment, fragmentName: nameOf(fragment), data } as never);
}

const USER_ID = gql<{ id: string }>('fragment CachedUser on User { id }');

/** Whether the user is in the cache, even partially. */
export const hasUser = (cache: ApolloCache, id: string): boolean =>
  readRecord(cache, `User:${id}`, USER_ID) !== null;

/**
 * Wraps a mutation's cache update, which runs for the optimistic response and again for the real one. If it throws,
 * the cache is unchanged and the mutation still succeeds.
 */
export const cacheUpdater =
  <Data>(edit: (cache: ApolloCache, response: Data) => void) =>
  (cache: ApolloCache, { data }: { data?: unknown }): void => {
    if (!data) return;
    try {
      edit(cache, data as Data);
    } catch (error) {
      log.warn('Cache update failed', error);
    }
  };
