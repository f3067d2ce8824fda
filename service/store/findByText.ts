import type { Store } from './Store';

/**
 * Returns the IDs of the rows whose columns contain the text, as a JSON array. Matching is done here because
 * SQLite folds ASCII case only and would not find Åsa by "åsa".
 */
export function findByText(store: Store, table: 'users' | 'places', words: string[], text: string): string {
  const wanted = text.trim().toLowerCase();
  const all = store.all<{ id: string; words: string }>(
    `SELECT id, concat_ws(' ', ${words.join(', ')}) AS words FROM ${table}`,
  );
  return JSON.stringify(all.filter((one) => one.words.toLowerCase().includes(wanted)).map(({ id }) => id));
}
