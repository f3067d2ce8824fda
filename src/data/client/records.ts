import type { ApolloCache } from '@apollo/client';
import { type DocumentNode, Kind } from 'graphql';
import { ChannelLogger } from '#/runtime/logging/log';
import { type Fragment, gql } from '../documents/gql';

const log = new ChannelLogger('GraphQL');

function nameOf({ definitions: [own] }: DocumentNode): string | undefined {
  return own?.kind === Kind.FRAGMENT_DEFINITION ? own.name.value : undefined;
}

/** A record of the cache by its address, "Type:id". Null when it is absent or lacks a field of the fragment. */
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

const USER_ID = gql<{ id: string }>('fragment HeldUser on User { id }');

/** Tells a user of whom only some fields are held from one who is not in the cache at all. */
export const holdsUser = (cache: ApolloCache, id: string): boolean =>
  readRecord(cache, `User:${id}`, USER_ID) !== null;

/**
 * The edit of the cache that goes with a change. It runs over the expected reply at once, and again over the real
 * one. When it fails the cache stays as it is: the service has accepted the change all the same.
 */
export const editing =
  <Data>(edit: (cache: ApolloCache, reply: Data) => void) =>
  (cache: ApolloCache, { data }: { data?: unknown }): void => {
    if (!data) return;
    try {
      edit(cache, data as Data);
    } catch (error) {
      log.warn('An edit of the cache failed', error);
    }
  };
