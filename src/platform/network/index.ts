import NetInfo, { type NetInfoState } from '@react-native-community/netinfo';
import type { Network } from './types';

// An unknown state counts as connected, so that requests are attempted.
const connected = (state: NetInfoState) => state.isConnected !== false;

export const network: Network = {
  isConnected: async () => connected(await NetInfo.fetch()),
  onChange: (listener) => NetInfo.addEventListener((state) => listener(connected(state))),
};
