import { useRef } from 'react';

/** Holds a list's `onEndReached` back until the user has scrolled. A list reports each end only once. */
export function useListScrolled(onEndReached: () => void) {
  const state = useRef<'untouched' | 'endReached' | 'scrolled'>('untouched');
  return {
    onScroll() {
      if (state.current === 'endReached') onEndReached();
      state.current = 'scrolled';
    },
    onEndReached() {
      if (state.current === 'scrolled') onEndReached();
      else state.current = 'endReached';
    },
  };
}
