/*
 * Verifies that the web app caches by the real file and not by the requested spelling. The script
 * is rewritten without changing its size or time, so a spelling that missed the cached copy would
 * return the new text.
 */
import { mkdirSync, utimesSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { startTestService, tempFolder } from '../testing/testService';

test('a file is cached once, however its path is written', async () => {
  const webFolder = tempFolder();
  const { url } = await startTestService({ webFolder });
  mkdirSync(join(webFolder, 'scripts'));
  const write = (script: string) => {
    writeFileSync(join(webFolder, 'scripts/app.js'), script);
    // The cache cannot notice a change, so every response that comes from it is the first version.
    utimesSync(join(webFolder, 'scripts/app.js'), 1, 1);
  };
  write('first');
  expect(await (await fetch(`${url}/scripts/app.js`)).text()).toBe('first');
  // Has five letters like "first", so the size stays equal too.
  write('other');
  for (const name of [
    '/scripts/app.js',
    '/scripts//app.js',
    '/scripts%2fapp.js',
    '/scripts/x%2f..%2fapp.js',
  ]) {
    expect(await (await fetch(url + name)).text(), name).toBe('first');
  }
});
