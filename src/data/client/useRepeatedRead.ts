import type { OperationVariables, TypedDocumentNode } from '@apollo/client';
import { useEffect } from 'react';
import { keepLoading } from '#/renderer/keepLoading';
import { getServiceErrors } from './errors';
import { useGraphQLClient } from './GraphQLClientContext';

/** Returns whether the service responded with an error, as opposed to a request that never got through. */
export const isRefusal = (error: unknown): boolean => getServiceErrors(error).length > 0;

/** Reads from the service until it responds. The data reaches the screen through the cache. */
export function useRepeatedRead<Data, Variables extends OperationVariables>(
  query: TypedDocumentNode<Data, Variables>,
  variables: Variables,
  { skip }: { skip: boolean },
): void {
  const client = useGraphQLClient();
  const key = JSON.stringify(variables);
  useEffect(() => {
    if (skip) return;
    const request = {
      query,
      variables: JSON.parse(key),
      fetchPolicy: 'network-only',
      // Otherwise a refetch by the user would join this request, and wait for its next attempt.
      context: { queryDeduplication: false },
    } as const;
    return keepLoading(() => client.query(request as never), { onLoaded() {}, isFinal: isRefusal });
  }, [client, query, key, skip]);
}
