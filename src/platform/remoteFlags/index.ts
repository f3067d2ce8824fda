import { fetchFile } from '#/loading/fetchFile';
import { keepLoading } from '#/loading/keepLoading';
import { appState } from '../appState';
import { createRemoteFlags } from './createRemoteFlags';
import { FlagStore } from './FlagStore';

const flagStore = new FlagStore();

// Native has no persistent connection: it fetches at startup and on foreground.
export const remoteFlags = createRemoteFlags(
  flagStore,
  ({ url }) =>
    new Promise((resolve, reject) => {
      let cancel = () => {};
      const read = () => {
        cancel();
        cancel = keepLoading(async () => (await fetchFile(url)).json(), {
          onLoaded(values) {
            flagStore.setAll(values);
            resolve();
          },
          onFailed: (error, isFinal) => isFinal && reject(error),
        });
      };
      appState.onChange((state) => void (state === 'active' && read()));
      read();
    }),
);
