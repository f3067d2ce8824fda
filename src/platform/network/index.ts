import NetInfo, { type NetInfoState } from '@react-native-community/netinfo';
import type { Network } from './types';

// While the device does not know yet, a request may as well be tried.
const connected = (state: NetInfoState) => state.isConnected !== false;

export const network: Network = {
  isConnected: async () => connected(await NetInfo.fetch()),
  onChange: (listener) => NetInfo.addEventListener((state) => listener(connected(state))),
};
