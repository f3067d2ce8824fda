import { expect, test } from 'vitest';
import { createSpace, signIn, startTestService, tempFolder, visitor } from '../testing/testService';

const BLOBS = '/api/layers/composer/blobs';

test('a key that names no space belongs to its first writer', async () => {
  const { url } = await startTestService();
  const [owner, other] = [await signIn(url, 'owner'), await signIn(url, 'other')];
  const path = `${BLOBS}/notebook`;
  await owner.fetch(path, { method: 'PUT', body: 'first' });
  expect((await other.fetch(path, { method: 'PUT', body: 'stolen' })).status).toBe(403);
  expect((await other.fetch(path, { method: 'DELETE' })).status).toBe(403);
  await owner.fetch(path, { method: 'PUT', body: 'second' });
  expect(await (await owner.fetch(path)).text()).toBe('second');
});

test("a stored scene's asset URLs follow the service to another origin", async () => {
  const dataFolder = tempFolder();
  const first = await startTestService({ dataFolder });
  const owner = await signIn(first.url, 'owner');
  const path = `${BLOBS}/space_${await createSpace(owner)}_composer`;
  const scene = (own: string, peer: string) =>
    JSON.stringify(['ü', ...[own, peer, 'http://cdn.example'].map((origin) => `${origin}/static/a.gltf`)]);
  await owner.fetch(path, {
    method: 'PUT',
    body: scene(first.url, first.url.replace('localhost', '127.0.0.1')),
  });
  await first.close();

  const { url } = await startTestService({ dataFolder });
  expect(await (await visitor(url, owner.token).fetch(path)).text()).toBe(scene(url, url));
});
