import { createRemoteFlags } from './createRemoteFlags';
import { FlagStore } from './FlagStore';

const flagStore = new FlagStore();

/** Connects only while the page is visible: browsers limit connections per origin. */
function listen(url: string, onValues: () => void, onUnavailable: () => void): void {
  let events: EventSource | undefined;
  const syncConnection = () => {
    if (document.hidden) {
      events?.close();
      events = undefined;
      return;
    }
    if (events) return;
    const opened = new EventSource(`${url}/events`);
    events = opened;
    opened.onmessage = ({ data }) => {
      flagStore.setAll(JSON.parse(data));
      onValues();
    };
    // The browser reconnects automatically; it gives up when there is no flag service.
    opened.onerror = () => {
      if (opened.readyState === EventSource.CLOSED) onUnavailable();
    };
  };
  document.addEventListener('visibilitychange', syncConnection);
  syncConnection();
}

export const remoteFlags = createRemoteFlags(
  flagStore,
  ({ url }) =>
    new Promise((resolve, reject) =>
      listen(url, resolve, () => reject(new Error('There is no flag service'))),
    ),
);
