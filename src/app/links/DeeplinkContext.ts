import { createContext } from 'react';

export interface LinkState {
  resolving: boolean;
  /** A notification was opened, and its record is not here yet. */
  isNotification: boolean;
  notificationID: readonly string[];
  isLoading: boolean;
  /** The base address of the space viewer that the last link of the app's own scheme named. */
  webViewUrl: string | undefined;
}

export const initialLinkState: LinkState = {
  resolving: false,
  isNotification: false,
  notificationID: [],
  isLoading: false,
  webViewUrl: undefined,
};

export const DeeplinkContext = createContext<LinkState>({ ...initialLinkState, resolving: true });
