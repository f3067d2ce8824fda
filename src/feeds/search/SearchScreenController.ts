import { useState } from 'react';
import { useDebounced } from '#/ui/panelKit/useDebounced';

export const SEARCH_TYPE = { USER: 'USER', LOCATION: 'LOCATION', HASHTAG: 'HASHTAG' } as const;

export type SearchType = keyof typeof SEARCH_TYPE;

interface SearchParams {
  searchType: SearchType;
  searchText: string;
}

const DEBOUNCE_MS = 500;

/** Holds the tab and the typed text. `save` receives every change, so that they survive a visit to another screen. */
export function useSearchScreenController(
  initial: SearchParams,
  save: (change: Partial<SearchParams>) => void,
) {
  const [searchType, setSearchType] = useState(initial.searchType);
  const [searchText, setSearchText] = useState(initial.searchText);
  const [throttledSearchText, setThrottled] = useState(initial.searchText);
  const throttle = useDebounced<[string]>(setThrottled, DEBOUNCE_MS);
  return {
    searchType,
    searchText,
    /** What the queries use: the text as it was half a second after the last keystroke. */
    throttledSearchText,
    onChangeSearch(text: string) {
      save({ searchText: text });
      setSearchText(text);
      throttle(text);
    },
    onChangeTab(type: SearchType) {
      save({ searchType: type });
      setSearchType(type);
    },
  };
}
