import { expect, test } from 'vitest';
import { eventually, startTestService, tempFolder, visitor } from '../testing/testService';
import { Store } from './Store';

test('a large ranking is built in the background, and published only if the order changed', async () => {
  const dataFolder = tempFolder();
  const store = new Store(dataFolder);
  const ids = Array.from({ length: 900 }, (_, index) => `space-${index}`);
  store.transaction(() => {
    const createdAt = store.time();
    store.insert('users', { id: 'user', createdAt });
    const space = { name: '', creatorID: 'user', privacy: 'PUBLIC', state: 'SPACE_COMPLETE' } as const;
    for (const [index, id] of ids.entries()) {
      store.insert('spaces', { ...space, id, exploreCount: 1000 - index, createdAt, updatedAt: createdAt });
    }
  });
  let time = Date.now();
  const { url } = await startTestService({ dataFolder, now: () => time });
  const query = '{ getSpaceFeed(filters: { type: BEST, first: 1000 }) { version edges { node { id } } } }';
  const feed = async () => (await visitor(url).graphql(query)).data.getSpaceFeed;
  const expected = (version: string) => ({ version, edges: ids.map((id) => ({ node: { id } })) });
  const rerank = () => fetch(`${url}/inbox/new-order`, { method: 'POST' });
  await rerank();

  time += 11 * 60_000;
  await feed();
  // Waits for the unchanged ranking above, which must not have used up a version.
  await rerank();
  expect(await feed()).toEqual(expected('2'));

  store.update('spaces', 'space-0', { exploreCount: 0 });
  store.close();
  time += 11 * 60_000;
  expect(await feed()).toEqual(expected('2'));
  ids.push(...ids.splice(0, 1));
  await eventually(async () => expect(await feed()).toEqual(expected('3')));
});
