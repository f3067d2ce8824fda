import { act, render } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, vi } from 'vitest';
import { createGraphQLClient, type GraphQLClient } from '../client/createGraphQLClient';
import { GraphQLClientProvider } from '../client/GraphQLClientContext';
import type { Connection } from '../types';

interface Request {
  operationName: string;
  // biome-ignore lint/suspicious/noExplicitAny: each operation has its own.
  variables: any;
}

/** Creates a client with a stubbed service and records its requests. Returning an error rejects the request. */
export function serve(respond: (request: Request) => unknown) {
  const requests: Request[] = [];
  const fetch = vi.spyOn(globalThis, 'fetch').mockImplementation(async (_, init) => {
    const request: Request = JSON.parse(String(init?.body));
    requests.push(request);
    const data = await respond(request);
    const reply =
      data instanceof Error ? { errors: [{ message: data.message, errorType: 'VALIDATION' }] } : { data };
    return new Response(JSON.stringify(reply));
  });
  afterEach(() => fetch.mockRestore());
  return { client: createGraphQLClient({ uri: 'https://api.example.com/graphql' }), requests };
}

/** A list as the service sends it. */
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
export function show<Props extends object>(
  client: GraphQLClient,
  Container: (props: Props) => ReactNode,
  props: Omit<Props, 'children'>,
) {
  const given: ArgsOf<Props>[] = [];
  const child = (args: ArgsOf<Props>) => {
    given.push(args);
    return null;
  };
  const tree = (now: Omit<Props, 'children'>) => (
    <GraphQLClientProvider client={client}>
      <Container {...({ ...now, children: child } as unknown as Props)} />
    </GraphQLClientProvider>
  );
  const { rerender, unmount } = render(tree(props));
  return {
    given,
    get last() {
      return given.at(-1) as ArgsOf<Props>;
    },
    change: (to: Omit<Props, 'children'>) => rerender(tree(to)),
    unmount,
  };
}

/** Reads the optimistic state after a mutation, then the final state. */
export async function stagesOf<T>(change: () => Promise<unknown>, read: () => T): Promise<[T, T]> {
  let done: Promise<unknown> | undefined;
  act(() => {
    done = change().catch(() => {});
  });
  const expected = read();
  await act(async () => {
    await done;
  });
  return [expected, read()];
}
