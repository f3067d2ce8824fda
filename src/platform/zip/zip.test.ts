import { unzipSync } from 'fflate';
import { expect, test } from 'vitest';
import { files } from '../files';
import { zip } from '.';

const SOURCE = `${files.documents}/a/proto.prt`;
const ARCHIVE = `${files.documents}/a/proto.zip`;

test('zips a large file in chunks and stops when aborted', async () => {
  const content = new Uint8Array(3_000_000).map((_, i) => (i * i) >> 7);
  await files.write(SOURCE, content);
  const reported: number[] = [];
  const unsubscribe = zip.onProgress(
    ({ progress, filePath }) => filePath === ARCHIVE && reported.push(progress),
  );

  expect(await zip.zip(SOURCE, ARCHIVE)).toBe(ARCHIVE);
  const entries = unzipSync(new Uint8Array(await (await files.read(ARCHIVE)).arrayBuffer()));
  expect(Object.keys(entries)).toEqual(['proto.prt']);
  expect(Buffer.compare(entries['proto.prt'] as Uint8Array, content)).toBe(0);
  expect(reported.at(-1)).toBe(1);
  expect(reported).toEqual(reported.toSorted((a, b) => a - b));

  const controller = new AbortController();
  const stopped = zip.zip(SOURCE, ARCHIVE, controller.signal);
  controller.abort();
  await expect(stopped).rejects.toThrow('aborted');
  expect(await files.list(`${files.documents}/a`)).toEqual(['proto.prt', 'proto.zip']);
  unsubscribe();
});
