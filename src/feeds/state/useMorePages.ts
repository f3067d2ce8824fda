import { useEffect } from 'react';
import type { SpaceMin } from '#/data/types';
import { useStableCallback } from '#/ui/useStableCallback';

export interface PagedList {
  /** With its deleted spaces, which are not missing. */
  spaces: readonly SpaceMin[] | null | undefined;
  loading: boolean;
  hasMoreData: boolean;
  pageError?: Error;
  fetchMore?(): void;
}

/** Loads page after page while `isNeeded`. Returns whether more are to come. */
export function useMorePages(list: PagedList, isNeeded: boolean): boolean {
  const { loading, hasMoreData, pageError } = list;
  const isIncomplete = isNeeded && hasMoreData && !pageError;
  const requestPage = useStableCallback(() => list.fetchMore?.());
  const length = list.spaces?.length;
  // biome-ignore lint/correctness/useExhaustiveDependencies: each page that arrives requests the next
  useEffect(() => {
    if (isIncomplete && !loading) requestPage();
  }, [isIncomplete, loading, length, requestPage]);
  return isIncomplete;
}
