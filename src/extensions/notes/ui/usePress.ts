import { UI_DEBOUNCE_TIME_MS } from '#/ui/panelKit/timing';
import { useDebounced } from '#/ui/panelKit/useDebounced';

/** Returns a press handler that acts once, shortly after the last press of a burst. */
export const usePress = (action: () => void): (() => void) =>
  useDebounced<[]>(() => action(), UI_DEBOUNCE_TIME_MS);
