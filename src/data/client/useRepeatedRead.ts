import type { OperationVariables, TypedDocumentNode } from '@apollo/client';
import { useEffect } from 'react';
import { keepLoading } from '#/loading/keepLoading';
import { useLatest } from '#/platform/hooks/useLatest';
import { getServiceErrors } from './errors';
import { useGraphQLClient } from './GraphQLClientContext';

/** Returns whether the service responded with an error, as opposed to a request that never got through. */
export const isRefusal = (error: unknown): boolean => getServiceErrors(error).length > 0;

interface Options {
  skip: boolean;
  /** Called if the service responds with an error, which does not reach the screen. */
  onRefused?(): void;
}

/** Reads from the service until it responds. The data reaches the screen through the cache. */
export function useRepeatedRead<Data, Variables extends OperationVariables>(
  query: TypedDocumentNode<Data, Variables>,
  variables: Variables,
  { skip, onRefused }: Options,
): void {
  const client = useGraphQLClient();
  const key = JSON.stringify(variables);
  const refused = useLatest(onRefused);
  useEffect(() => {
    if (skip) return;
    const request = { query, variables: JSON.parse(key) } as const;
    const read = () =>
      client.query({
        ...request,
        fetchPolicy: 'no-cache',
        // Otherwise a refetch by the user would join this request, and wait for its next attempt.
        context: { queryDeduplication: false },
      } as never);
    return keepLoading(read, {
      // Not called once cancelled: a late first page would replace the pages that the user has loaded since.
      onLoaded: ({ data }) => data && client.writeQuery({ ...request, data } as never),
      onFailed: (_, isFinal) => isFinal && refused.current?.(),
      isFinal: isRefusal,
    });
  }, [client, query, key, skip]);
}
