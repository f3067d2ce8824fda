import { type ApolloClient, ApolloLink } from '@apollo/client';
import { tap } from 'rxjs';
import { hasUserErrors } from './errors';

interface Writes {
  readonly pending: Set<Promise<void>>;
  readonly failureListeners: Set<() => void>;
}

const byClient = new WeakMap<ApolloClient, Writes>();

function writesOf(client: ApolloClient): Writes {
  const writes = byClient.get(client) ?? { pending: new Set(), failureListeners: new Set() };
  byClient.set(client, writes);
  return writes;
}

/** Counts a queued save as a running mutation of the client until it settles. A rejection is a failed write. */
export function trackWrite(client: ApolloClient, write: Promise<unknown>): void {
  const { pending, failureListeners } = writesOf(client);
  const settled = write.then(
    () => {},
    () => {
      for (const listener of failureListeners) listener();
    },
  );
  pending.add(settled);
  settled.then(() => pending.delete(settled));
}

/**
 * Runs `work`, then waits until the client has no pending write, including writes that start meanwhile. Resolves
 * to the result of `work` and whether any write failed during that time.
 */
export async function settleWrites<T>(client: ApolloClient, work: () => Promise<T>) {
  const { pending, failureListeners } = writesOf(client);
  let hasFailed = false;
  const onFailure = () => {
    hasFailed = true;
  };
  failureListeners.add(onFailure);
  try {
    const result = await work();
    while (pending.size > 0) await Promise.all(pending);
    return { result, hasFailed };
  } finally {
    failureListeners.delete(onFailure);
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
