import { listenToEvents } from '../events/listenToEvents';
import { createRemoteFlags } from './createRemoteFlags';
import { FlagStore } from './FlagStore';

const flagStore = new FlagStore();

/** Connects only while the page is visible: browsers limit connections per origin. */
function listen(url: string, onValues: () => void, onUnavailable: () => void): void {
  let stop: (() => void) | undefined;
  const syncConnection = () => {
    if (document.hidden) {
      stop?.();
      stop = undefined;
      return;
    }
    stop ??= listenToEvents(`${url}/events`, {
      onData(json) {
        flagStore.setAll(JSON.parse(json));
        onValues();
      },
      onUnavailable,
    });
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
