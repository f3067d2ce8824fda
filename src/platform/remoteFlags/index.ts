import { appState } from '../appState';
import { FlagRecord } from './FlagRecord';
import { fromRecord } from './fromRecord';

const record = new FlagRecord();

async function fetchFlags(url: string): Promise<void> {
  const answer = await fetch(url);
  if (!answer.ok) throw new Error(`There is no flag service: ${answer.status}`);
  record.take(await answer.json());
}

// Native has no persistent connection: it fetches at startup and on foreground.
export const remoteFlags = fromRecord(record, async ({ url }) => {
  appState.onChange((state) => {
    if (state === 'active') fetchFlags(url).catch(() => {});
  });
  await fetchFlags(url);
});
