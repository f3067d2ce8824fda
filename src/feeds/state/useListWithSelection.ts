import { useState } from 'react';
import { type PagedList, useMorePages } from './useMorePages';

/**
 * Another screen may reload the first page of the same list, which drops the others. Loads them again up to the
 * selected space. Until then the list stays as it was, or is undefined on return to the screen.
 */
export function useListWithSelection(list: PagedList, selectedSpaceID: string | undefined) {
  const { spaces } = list;
  const [complete, setComplete] = useState<PagedList['spaces']>();
  const isIncomplete = useMorePages(
    list,
    Boolean(selectedSpaceID) &&
      // A reload by the user starts at the top.
      complete?.[0]?.id !== selectedSpaceID &&
      spaces?.some(({ id }) => id === selectedSpaceID) === false,
  );
  if (!isIncomplete && complete !== spaces) setComplete(spaces);
  return { spaces: isIncomplete ? complete : spaces, isIncomplete };
}
