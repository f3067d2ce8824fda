import { type ReactNode, useState } from 'react';
import { useDebounced } from '#/ui/panelKit/useDebounced';

export const SEARCH_TYPE = { USER: 'USER', LOCATION: 'LOCATION', HASHTAG: 'HASHTAG' } as const;

export type SearchType = keyof typeof SEARCH_TYPE;

interface SearchParams {
  searchType: SearchType;
  searchText: string;
}

const DEBOUNCE_MS = 500;

export interface SearchState extends SearchParams {
  /** What the queries use: the text as it was half a second after the last keystroke. */
  throttledSearchText: string;
  onChangeSearch(text: string): void;
  onChangeTab(type: SearchType): void;
}

interface Props extends SearchParams {
  /** Receives every change, so that it survives navigating to another screen. */
  save(change: Partial<SearchParams>): void;
  children: (state: SearchState) => ReactNode;
}

/** Holds the tab and the typed text, starting from the given ones. */
export function SearchScreenController({ save, children, ...initial }: Props): ReactNode {
  const [searchType, setSearchType] = useState(initial.searchType);
  const [searchText, setSearchText] = useState(initial.searchText);
  const [throttledSearchText, setThrottled] = useState(initial.searchText);
  const throttle = useDebounced<[string]>(setThrottled, DEBOUNCE_MS);
  return children({
    searchType,
    searchText,
    throttledSearchText,
    onChangeSearch(text) {
      save({ searchText: text });
      setSearchText(text);
      throttle(text);
    },
    onChangeTab(type) {
      save({ searchType: type });
      setSearchType(type);
    },
  });
}
