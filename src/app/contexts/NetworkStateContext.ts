import { createContext } from 'react';
import { NETWORK_STATES, type NetworkState } from '#/core/constants/accountConstants';

export interface NetworkStateValue {
  networkState: NetworkState;
  /** Resumes monitoring the network. No-op unless offline mode is enabled. */
  goOnline(callback?: () => void): void;
  goOffline(): void;
  /** Checks connectivity now. */
  retry(): void;
}

const noop = () => {};

export const NetworkStateContext = createContext<NetworkStateValue>({
  networkState: NETWORK_STATES.UNSTABLE,
  goOnline: noop,
  goOffline: noop,
  retry: noop,
});
