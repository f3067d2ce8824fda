import { type ApolloClient, ApolloLink } from '@apollo/client';
import { tap } from 'rxjs';
import { Emitter } from '#/platform/events/Emitter';
import { hasUserErrors } from './errors';

interface Writes {
  /** The number of writes so far. */
  count: number;
  readonly pending: Set<Promise<void>>;
  readonly emitter: Emitter<{ failure: [] }>;
}

const byClient = new WeakMap<ApolloClient, Writes>();

function writesOf(client: ApolloClient): Writes {
  const writes = byClient.get(client) ?? { count: 0, pending: new Set(), emitter: new Emitter() };
  byClient.set(client, writes);
  return writes;
}

/** Counts a queued save as a running mutation of the client until it settles. A rejection is a failed write. */
export function trackWrite(client: ApolloClient, write: Promise<unknown>): void {
  const writes = writesOf(client);
  const { pending, emitter } = writes;
  writes.count++;
  const settled = write.then(
    () => {},
    () => emitter.emit('failure'),
  );
  pending.add(settled);
  settled.then(() => pending.delete(settled));
}

/**
 * Runs `work`, then waits until the client has no pending write, including writes that start meanwhile. Resolves
 * to the result of `work` and whether any write failed during that time.
 */
export async function settleWrites<T>(client: ApolloClient, work: () => Promise<T>) {
  const { pending, emitter } = writesOf(client);
  let hasFailed = false;
  const unsubscribe = emitter.on('failure', () => {
    hasFailed = true;
  });
  try {
    const result = await work();
    while (pending.size > 0) await Promise.all(pending);
    return { result, hasFailed };
  } finally {
    unsubscribe();
  }
}

/** Repeats a read until no write has run meanwhile. Otherwise, its response may lack the change that the cache has. */
export async function readBetweenWrites<T>(client: ApolloClient, read: () => Promise<T>): Promise<T> {
  const writes = writesOf(client);
  while (true) {
    while (writes.pending.size > 0) await Promise.all(writes.pending);
    const { count } = writes;
    const result = await read();
    if (writes.count === count) return result;
  }
}

function hasErrors(result: ApolloLink.Result): boolean {
  const { data, errors } = result as { data?: Record<string, never> | null; errors?: unknown[] };
  return Boolean(errors?.length) || Object.values(data ?? {}).some(hasUserErrors);
}

/** Tracks every mutation as a pending write, from its start through its last retry. */
export const trackMutations = () =>
  new ApolloLink((operation, forward) => {
    if (operation.operationType !== 'mutation') return forward(operation);
    let settle = (_succeeded: boolean) => {};
    trackWrite(
      operation.client,
      new Promise<void>((resolve, reject) => {
        settle = (succeeded) => (succeeded ? resolve() : reject());
      }),
    );
    return forward(operation).pipe(
      tap({ next: (result) => settle(!hasErrors(result)), finalize: () => settle(false) }),
    );
  });
