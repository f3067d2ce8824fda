import { openDB } from 'idb';
import { expect, test, vi } from 'vitest';
import { files } from './files';
import { secureStore } from './secureStore';
import { store } from './store';
import { transcoder } from './transcoder';

test.each([
  ['the store', store],
  ['the secure store', secureStore],
])('%s returns a value until it is removed', async (_, storage) => {
  expect(await storage.get('name')).toBeUndefined();
  await storage.set('name', 'Ünïcode');
  expect(await storage.get('name')).toBe('Ünïcode');
  await storage.remove('name');
  expect(await storage.get('name')).toBeUndefined();
});

test.each([
  ['files', files.write, files.readText],
  ['secrets', secureStore.set, secureStore.get],
])('%s stay available after the browser has closed the connection', async (_, write, read) => {
  const transaction = vi.spyOn(IDBDatabase.prototype, 'transaction');
  await write('/kept', 'value');
  (transaction.mock.contexts.at(-1) as IDBDatabase).close();
  transaction.mockRestore();
  expect(await read('/kept')).toBe('value');
});

test('files can be appended to, moved, listed and removed with their folder', async () => {
  const folder = `${files.documents}/sessions/a`;
  await files.makeFolder(folder);
  await files.write(`${folder}/video.part`, 'one');
  await files.append(`${folder}/video.part`, new Uint8Array([0x20, 0xff]));
  await files.write(`${folder}/video.mp4`, 'older and longer');
  await files.move(`${folder}/video.part`, `${folder}/video.mp4`);
  await files.write(`${files.documents}/sessions/ab/other`, 'x');

  expect(await files.list(folder)).toEqual(['video.mp4']);
  expect(await files.list(`${files.documents}/sessions`)).toEqual(['a', 'ab']);
  expect(await files.size(`${folder}/video.mp4`)).toBe(5);
  expect(await files.readBase64(`${folder}/video.mp4`)).toBe(
    Buffer.from('one \xff', 'latin1').toString('base64'),
  );

  await files.remove(folder);
  expect(await files.exists(`${folder}/video.mp4`)).toBe(false);
  expect(await files.exists(`${files.documents}/sessions/ab/other`)).toBe(true);
  await expect(files.remove(folder)).rejects.toThrow('nothing');
  await expect(files.read(folder)).rejects.toThrow('no file');
});

test('files are stored without blobs, and those that were stored as blobs stay readable', async () => {
  const path = `${files.documents}/recording`;
  await files.write(path, new Blob(['new']));
  const database = await openDB('plenoro-files');
  const { id } = await database.get('entries', path);
  expect(await database.get('parts', [id, 0])).toBeInstanceOf(ArrayBuffer);
  await database.put('parts', new Blob(['old, ']), [id, 0]);
  database.close();
  await files.append(path, 'new');
  expect(await files.readText(path)).toBe('old, new');
  expect(await (await files.read(path, 6)).text()).toBe('old, n');
});

test('a recording that cannot be converted is kept', async () => {
  const folder = `${files.documents}/damaged`;
  await files.write(`${folder}/video.mp4`, 'V_VP8');
  const signal = new AbortController().signal;
  await expect(transcoder.makePlayable(`${folder}/video.mp4`, () => {}, signal)).rejects.toThrow();
  expect(await files.list(folder)).toEqual(['video.mp4']);
  expect(await files.readText(`${folder}/video.mp4`)).toBe('V_VP8');
});
