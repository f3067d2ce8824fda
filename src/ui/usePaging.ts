import { useEffect, useState } from 'react';
import { useStableCallback } from './useStableCallback';

/**
 * Returns a list's `onEndReached`. A list reports each end once, so this pages on until a row has been added.
 * `fetchMore` is undefined while no page can be loaded: during a request, after a failure and at the end.
 */
export function usePaging(rowCount: number, fetchMore: (() => unknown) | undefined): () => void {
  const [endAt, setEndAt] = useState<number>();
  const requestPage = useStableCallback(() => fetchMore?.());
  const needsPage = endAt === rowCount && fetchMore !== undefined;
  useEffect(() => {
    if (needsPage) requestPage();
  }, [needsPage, requestPage]);
  return () => setEndAt(rowCount);
}
