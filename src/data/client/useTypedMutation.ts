import type { ApolloClient, OperationVariables, TypedDocumentNode } from '@apollo/client';
import { useMutation } from '@apollo/client/react';

export type MutationOptions<Data, Variables extends OperationVariables> = Omit<
  ApolloClient.MutateOptions<Data, Variables>,
  'mutation'
>;

export type MutationPromise<Data> = Promise<{ data?: Data }>;

export interface MutationState<Data, Variables extends OperationVariables> {
  /** Rejects on a network error or a top-level GraphQL error. */
  send: (options: MutationOptions<Data, Variables>) => MutationPromise<Data>;
  data: Data | undefined;
  loading: boolean;
  error: Error | undefined;
  called: boolean;
}

/** Mutation hook that exposes the state of the latest request. */
export function useTypedMutation<Data, Variables extends OperationVariables>(
  mutation: TypedDocumentNode<Data, Variables>,
): MutationState<Data, Variables> {
  const [run, { data, loading, error, called }] = useMutation(mutation);
  return {
    send: (options) => run(options as never) as MutationPromise<Data>,
    data: (data ?? undefined) as Data | undefined,
    loading,
    error: error as Error | undefined,
    called,
  };
}
