import { useEffect, useState } from 'react';
import type { SpaceMin } from '#/data/types';
import { useStableCallback } from '#/ui/useStableCallback';

interface PagedList {
  /** With its deleted spaces, which are not missing. */
  spaces: readonly SpaceMin[] | null | undefined;
  loading: boolean;
  hasMoreData: boolean;
  pageError?: Error;
  fetchMore?(): void;
}

/**
 * Another screen may reload the first page of the same list, which drops the others. Loads them again up to the
 * selected space. Until then the list stays as it was, or is undefined on return to the screen.
 */
export function useListWithSelection(list: PagedList, selectedSpaceID: string | undefined) {
  const { spaces, loading, hasMoreData, pageError } = list;
  const [complete, setComplete] = useState<PagedList['spaces']>();
  const isIncomplete =
    hasMoreData &&
    !pageError &&
    Boolean(selectedSpaceID) &&
    // A reload by the user starts at the top.
    complete?.[0]?.id !== selectedSpaceID &&
    spaces?.some(({ id }) => id === selectedSpaceID) === false;
  if (!isIncomplete && complete !== spaces) setComplete(spaces);

  const requestPage = useStableCallback(() => list.fetchMore?.());
  const length = spaces?.length;
  // biome-ignore lint/correctness/useExhaustiveDependencies: each page that arrives requests the next
  useEffect(() => {
    if (isIncomplete && !loading) requestPage();
  }, [isIncomplete, loading, length, requestPage]);
  return { spaces: isIncomplete ? complete : spaces, isIncomplete };
}
