import { appState } from '../appState';
import { createRemoteFlags } from './createRemoteFlags';
import { FlagStore } from './FlagStore';

const flagStore = new FlagStore();

async function fetchFlags(url: string): Promise<void> {
  const response = await fetch(url);
  if (!response.ok) throw new Error(`There is no flag service: ${response.status}`);
  flagStore.setAll(await response.json());
}

// Native has no persistent connection: it fetches at startup and on foreground.
export const remoteFlags = createRemoteFlags(flagStore, async ({ url }) => {
  appState.onChange((state) => {
    if (state === 'active') fetchFlags(url).catch(() => {});
  });
  await fetchFlags(url);
});
