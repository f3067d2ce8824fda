import { AppState as Native } from 'react-native';
import type { AppState, AppStates } from './types';

/** Maps transitional system states to one of the three app states. */
const toAppState = (state: string): AppState =>
  state === 'active' || state === 'background' ? state : 'inactive';

// In a browser a hidden tab is in the background.
export const appState: AppStates = {
  current: () => toAppState(Native.currentState ?? 'active'),
  onChange(listener) {
    const subscription = Native.addEventListener('change', (state) => listener(toAppState(state)));
    return () => subscription.remove();
  },
};
