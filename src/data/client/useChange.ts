import type { ApolloClient, OperationVariables, TypedDocumentNode } from '@apollo/client';
import { useMutation } from '@apollo/client/react';

export type ChangeOptions<Data, Variables extends OperationVariables> = Omit<
  ApolloClient.MutateOptions<Data, Variables>,
  'mutation'
>;

export type ChangeResult<Data> = Promise<{ data?: Data }>;

export interface Change<Data, Variables extends OperationVariables> {
  /** Rejects when the service cannot be reached or refuses the request as a whole. */
  send: (options: ChangeOptions<Data, Variables>) => ChangeResult<Data>;
  data: Data | undefined;
  loading: boolean;
  error: Error | undefined;
  called: boolean;
}

/** Mutation hook that exposes the state of the latest request. */
export function useChange<Data, Variables extends OperationVariables>(
  mutation: TypedDocumentNode<Data, Variables>,
): Change<Data, Variables> {
  const [run, { data, loading, error, called }] = useMutation(mutation);
  return {
    send: (options) => run(options as never) as ChangeResult<Data>,
    data: (data ?? undefined) as Data | undefined,
    loading,
    error: error as Error | undefined,
    called,
  };
}
