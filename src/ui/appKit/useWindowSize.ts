import { useEffect, useReducer } from 'react';
import { screen } from '#/platform/screen';

/** Returns the window size, and re-renders when it changes. */
export function useWindowSize(): { width: number; height: number } {
  const [, rerender] = useReducer((count: number) => count + 1, 0);
  useEffect(() => screen.onChange(rerender), []);
  return screen.window();
}
