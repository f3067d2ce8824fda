import { readdirSync } from 'node:fs';
import { request } from 'node:http';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import {
  createSpace,
  eventually,
  signIn,
  startTestService,
  tempFolder,
  visitor,
} from '../testing/testService';

const BLOBS = '/api/layers/composer/blobs';
const LARGE = 'x'.repeat(2e6);

test('a key that names no space belongs to its first writer', async () => {
  const { url } = await startTestService();
  const [owner, other] = [await signIn(url, 'owner'), await signIn(url, 'other')];
  const path = `${BLOBS}/notebook`;
  await owner.fetch(path, { method: 'PUT', body: 'first' });
  for (const body of ['stolen', LARGE]) {
    expect((await other.fetch(path, { method: 'PUT', body })).status).toBe(403);
  }
  expect((await other.fetch(path, { method: 'DELETE' })).status).toBe(403);
  await owner.fetch(path, { method: 'PUT', body: 'second' });
  expect(await (await owner.fetch(path)).text()).toBe('second');
});

test("a stranger's write and a broken one leave the stored scene as it was", async () => {
  const dataFolder = tempFolder();
  const { url } = await startTestService({ dataFolder });
  const [owner, stranger] = [await signIn(url, 'owner'), await signIn(url, 'stranger')];
  const path = `${BLOBS}/space_${await createSpace(owner, { privacy: 'PUBLIC' })}_composer`;
  await owner.fetch(path, { method: 'PUT', body: LARGE });
  for (const init of [{ method: 'PUT', body: '[]' }, { method: 'PUT', body: LARGE }, { method: 'DELETE' }]) {
    expect((await stranger.fetch(path, init)).status).toBe(403);
  }

  const partial = () => readdirSync(join(dataFolder, 'objects/.incoming'));
  const headers = { Authorization: owner.token, 'Content-Length': LARGE.length };
  const broken = request(url + path, { method: 'PUT', headers }).on('error', () => {});
  broken.write('half of it');
  await eventually(() => expect(partial()).toHaveLength(1));
  broken.destroy();
  await eventually(() => expect(partial()).toEqual([]));
  expect((await (await owner.fetch(path)).text()) === LARGE).toBe(true);
});

// The large scene is streamed, so many of its URLs are split between chunks.
test.each([1, 30_000])(
  "a stored scene's asset URLs follow the service to another origin (× %i)",
  async (count) => {
    const dataFolder = tempFolder();
    const first = await startTestService({ dataFolder });
    const owner = await signIn(first.url, 'owner');
    const path = `${BLOBS}/space_${await createSpace(owner)}_composer`;
    const scene = (own: string, peer: string) =>
      JSON.stringify([
        'ü',
        ...[own, peer, 'http://cdn.example'].map((origin) => `${origin}/static/a.gltf`),
      ]).repeat(count);
    await owner.fetch(path, {
      method: 'PUT',
      body: scene(first.url, first.url.replace('localhost', '127.0.0.1')),
    });
    await first.close();

    const { url } = await startTestService({ dataFolder });
    const stored = await (await visitor(url, owner.token).fetch(path)).text();
    // Not `toBe`, whose diff of a large scene takes minutes.
    expect(stored === scene(url, url)).toBe(true);
  },
);

test('the file of a large blob is deleted with the blob', async () => {
  const dataFolder = tempFolder();
  const owner = await signIn((await startTestService({ dataFolder })).url, 'owner');
  const path = `${BLOBS}/space_${await createSpace(owner)}_composer`;
  const put = (body: string) => () => owner.fetch(path, { method: 'PUT', body });
  const steps: Array<[step: () => Promise<unknown>, files: number]> = [
    [put(LARGE), 1],
    [put(LARGE), 1],
    [put('small'), 0],
    [put(LARGE), 1],
    [() => owner.fetch(path, { method: 'DELETE' }), 0],
    [put(LARGE), 1],
    [() => owner.graphql('mutation { harakiri }'), 0],
  ];
  for (const [index, [step, files]] of steps.entries()) {
    await step();
    expect(readdirSync(join(dataFolder, 'objects/blobs')), `step ${index}`).toHaveLength(files);
  }
});

test.each([['small'], [LARGE]])('a write on an outdated version is refused (%#)', async (body) => {
  const { url } = await startTestService();
  const owner = await signIn(url, 'owner');
  const path = `${BLOBS}/space_${await createSpace(owner)}_composer`;
  const put = (base?: string) =>
    owner.fetch(path, { method: 'PUT', body, headers: base === undefined ? {} : { 'If-Match': base } });
  const versionOf = (response: Response) => response.headers.get('ETag') ?? '';
  const stored = async () => versionOf(await owner.fetch(path));

  expect(await stored()).toBe('"0"');
  const first = await put('"0"');
  expect([first.status, await stored()]).toEqual([200, versionOf(first)]);
  expect((await put('"0"')).status).toBe(412);
  const second = await put(versionOf(first));
  expect([second.status, (await put(versionOf(first))).status]).toEqual([200, 412]);
  expect(await stored()).toBe(versionOf(second));
  const cached = await owner.fetch(path, { headers: { 'If-None-Match': await stored() } });
  expect([cached.status, await cached.text()]).toEqual([304, '']);
  // Clients that know no versions still overwrite.
  const third = await put();
  expect([third.status, (await put(versionOf(second))).status]).toEqual([200, 412]);
  const racing = await Promise.all([put(versionOf(third)), put(versionOf(third))]);
  expect(racing.map(({ status }) => status).sort()).toEqual([200, 412]);
});
