import {
  type ErrorPolicy,
  NetworkStatus,
  type OperationVariables,
  type TypedDocumentNode,
  type WatchQueryFetchPolicy,
} from '@apollo/client';
import { useQuery } from '@apollo/client/react';
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { appendingPage, type PageMode } from './createCache';

export interface WatchOptions<Variables> {
  variables?: Variables;
  fetchPolicy?: WatchQueryFetchPolicy;
  errorPolicy?: ErrorPolicy;
  /** Draws again when a refetch or the fetch of a page starts and ends. */
  notifyOnNetworkStatusChange?: boolean;
  /** Sends nothing and holds nothing. */
  skip?: boolean;
}

export interface WatchedQuery<Data, Variables> {
  /** What the cache holds; absent before anything arrives. */
  data: Data | undefined;
  loading: boolean;
  error: Error | undefined;
  networkStatus: NetworkStatus;
  /** Ends when the first page is there again. */
  refetch: () => Promise<void>;
  /**
   * Fetches a further page and puts it behind what the cache holds for the first variables. Edges to records
   * that are there already are left out, unless `mode` is "all".
   */
  fetchPage: (variables: Variables, mode?: PageMode) => Promise<void>;
  isFetchingPage: () => boolean;
  /** What the cache holds at this moment, ahead of the view when a page has just arrived. */
  readHeld: () => Data | null;
}

// A page that came without its list, or with a refusal in its place, would take the held pages with it.
const holdsList = (page: object | undefined) =>
  page !== undefined && Object.values(page).every((root) => root && root.node !== null);

/** Runs a query and follows what the cache holds for it. */
export function useWatchedQuery<Data, Variables extends OperationVariables>(
  query: TypedDocumentNode<Data, Variables>,
  // Always named: left out, the client would stay with the policy that the query began with.
  {
    fetchPolicy = 'cache-first',
    notifyOnNetworkStatusChange = true,
    skip = false,
    ...options
  }: WatchOptions<Variables> = {},
): WatchedQuery<Data, Variables> {
  const { client, observable, data, loading, error, networkStatus } = useQuery(query, {
    ...options,
    fetchPolicy,
    notifyOnNetworkStatusChange,
    skip,
  } as useQuery.Options<Data, Variables>);
  const runningPages = useRef(0);
  const [fetchingPage, setFetchingPage] = useState(false);

  const lastPolicy = useRef(fetchPolicy);
  useEffect(() => {
    const wasCacheOnly = lastPolicy.current === 'cache-only' && fetchPolicy !== 'cache-only';
    lastPolicy.current = fetchPolicy;
    // Someone who comes back online gets what is new; the client itself would wait for other variables.
    if (wasCacheOnly && !skip && observable.getCurrentResult().networkStatus === NetworkStatus.ready) {
      observable.reobserve({ fetchPolicy }).catch(() => {});
    }
  }, [fetchPolicy, skip, observable]);

  const refetches = useRef(0);
  const refetch = useCallback(async () => {
    refetches.current++;
    await observable.refetch();
  }, [observable]);

  // The client's own way to fetch a page reads the whole list again, and hides likes until the page is there.
  const fetchPage = useCallback(
    async (variables: Variables, mode: PageMode = 'new') => {
      const first = observable.variables;
      const refetchesBefore = refetches.current;
      const countPages = (change: number) => {
        runningPages.current += change;
        if (notifyOnNetworkStatusChange) setFetchingPage(runningPages.current > 0);
      };
      countPages(1);
      try {
        const { data: page } = await client.query({ query, variables, fetchPolicy: 'no-cache' } as never);
        // Behind a list that has begun anew there would be a gap before this page.
        if (refetches.current === refetchesBefore && holdsList(page as object | undefined)) {
          client.writeQuery({
            query,
            variables: first,
            data: page,
            extensions: appendingPage(mode),
          } as never);
        }
      } finally {
        countPages(-1);
      }
    },
    [client, observable, query, notifyOnNetworkStatusChange],
  );

  const isFetchingPage = useCallback(() => runningPages.current > 0, []);

  const readHeld = useCallback(
    () => client.readQuery({ query, variables: observable.variables } as never, true) as Data | null,
    [client, observable, query],
  );

  const showsPageFetch = fetchingPage && networkStatus === NetworkStatus.ready;
  return useMemo(
    () => ({
      data: data as Data | undefined,
      loading: loading || showsPageFetch,
      error: error as Error | undefined,
      networkStatus: showsPageFetch ? NetworkStatus.fetchMore : networkStatus,
      refetch,
      fetchPage,
      isFetchingPage,
      readHeld,
    }),
    [data, loading, error, networkStatus, showsPageFetch, refetch, fetchPage, isFetchingPage, readHeld],
  );
}
