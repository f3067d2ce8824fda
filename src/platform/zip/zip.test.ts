import { unzipSync } from 'fflate';
import { expect, test } from 'vitest';
import { files } from '../files';
import { zip } from '.';

const SOURCE = `${files.documents}/a/proto.prt`;
const ARCHIVE = `${files.documents}/a/proto.zip`;

test('zips a large file in chunks and stops when aborted', async () => {
  const content = new Uint8Array(3_000_000).map((_, at) => (at * at) >> 7);
  await files.write(SOURCE, content);
  const heard: number[] = [];
  const end = zip.onProgress(({ progress, filePath }) => filePath === ARCHIVE && heard.push(progress));

  expect(await zip.zip(SOURCE, ARCHIVE)).toBe(ARCHIVE);
  const packed = unzipSync(new Uint8Array(await (await files.read(ARCHIVE)).arrayBuffer()));
  expect(Object.keys(packed)).toEqual(['proto.prt']);
  expect(Buffer.compare(packed['proto.prt'] as Uint8Array, content)).toBe(0);
  expect(heard.at(-1)).toBe(1);
  expect(heard).toEqual(heard.toSorted((a, b) => a - b));

  const wish = new AbortController();
  const stopped = zip.zip(SOURCE, ARCHIVE, wish.signal);
  wish.abort();
  await expect(stopped).rejects.toThrow('aborted');
  expect(await files.list(`${files.documents}/a`)).toEqual(['proto.prt', 'proto.zip']);
  end();
});
