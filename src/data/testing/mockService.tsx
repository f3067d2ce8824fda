import { act, render } from '@testing-library/react';
import type { ReactNode } from 'react';
import { vi } from 'vitest';
import { createGraphQLClient, type GraphQLClient } from '../client/createGraphQLClient';
import { GraphQLClientProvider } from '../client/GraphQLClientContext';
import type { Connection } from '../types';

interface Request {
  operationName: string;
  // biome-ignore lint/suspicious/noExplicitAny: each operation has its own.
  variables: any;
}

/** Creates a client with a stubbed service and records its requests. Returning an error rejects the request. */
export function mockService(respond: (request: Request) => unknown) {
  const requests: Request[] = [];
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (_, init) => {
    const request: Request = JSON.parse(String(init?.body));
    requests.push(request);
    const data = await respond(request);
    const body =
      data instanceof Error ? { errors: [{ message: data.message, errorType: 'VALIDATION' }] } : { data };
    return new Response(JSON.stringify(body));
  });
  return { client: createGraphQLClient({ uri: 'https://api.example.com/graphql' }), requests };
}

/** Builds a connection in the service's response format. */
export const listOf = <T,>(
  type: string,
  nodes: T[],
  { hasNextPage = false, ...more }: { hasNextPage?: boolean; totalCount?: number; version?: string } = {},
): Connection<T> => ({
  __typename: `${type}Connection`,
  edges: nodes.map((node, index) => ({ __typename: `${type}Edge`, cursor: `c${index}`, node })),
  pageInfo: { __typename: 'PageInfo', hasPreviousPage: false, hasNextPage },
  ...more,
});

type ArgsOf<Props> = Props extends { children?: (args: infer Args) => ReactNode } ? Args : never;

/** Renders a container and captures its render-prop arguments. */
export function renderContainer<Props extends object>(
  client: GraphQLClient,
  Container: (props: Props) => ReactNode,
  props: Omit<Props, 'children'>,
) {
  const renders: ArgsOf<Props>[] = [];
  const child = (args: ArgsOf<Props>) => {
    renders.push(args);
    return null;
  };
  const tree = (currentProps: Omit<Props, 'children'>) => (
    <GraphQLClientProvider client={client}>
      <Container {...({ ...currentProps, children: child } as unknown as Props)} />
    </GraphQLClientProvider>
  );
  const { rerender, unmount } = render(tree(props));
  return {
    renders,
    get last() {
      return renders.at(-1) as ArgsOf<Props>;
    },
    setProps: (nextProps: Omit<Props, 'children'>) => rerender(tree(nextProps)),
    unmount,
  };
}

/** Reads the optimistic state after a mutation, then the final state. */
export async function readMutationStages<T>(mutate: () => Promise<unknown>, read: () => T): Promise<[T, T]> {
  let done: Promise<unknown> | undefined;
  act(() => {
    done = mutate().catch(() => {});
  });
  const optimistic = read();
  await act(async () => {
    await done;
  });
  return [optimistic, read()];
}
