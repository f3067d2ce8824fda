import { createContext } from 'react';

export interface LinkState {
  resolving: boolean;
  /** A notification was opened and is still loading. */
  isNotification: boolean;
  notificationID: readonly string[];
  isLoading: boolean;
  /** The viewer base URL from the last app-scheme link. */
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
