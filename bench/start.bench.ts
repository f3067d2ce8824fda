import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { launchBrowser } from '../e2e/browser';
import { build, TRIAL } from '../scripts/build.mjs';
import { startService } from '../service/startService';
import type { Figure } from './Figure';

/** From opening the page to the first text on it, with a service that is already running. */
async function firstScreen() {
  const webFolder: string = await build('web', TRIAL);
  const service = await startService({ port: 0, webFolder });
  const browser = await launchBrowser();
  try {
    const times: number[] = [];
    for (let i = 0; i < 5; i += 1) {
      const context = await browser.newContext({ viewport: { width: 390, height: 844 } });
      const page = await context.newPage();
      const start = performance.now();
      await page.goto(service.url);
      await page.waitForFunction(() => document.getElementById('root')?.textContent?.trim());
      times.push(performance.now() - start);
      await context.close();
    }
    const page = await readFile(join(webFolder, 'index.html'), 'utf8');
    const scripts = [...page.matchAll(/<script src="([^"]+)"/g)].map(([, path]) =>
      join(webFolder, path as string),
    );
    const sizes = await Promise.all(scripts.map(async (path) => gzipSync(await readFile(path)).length));
    const size = sizes.reduce((all, one) => all + one, 0);
    const ms = times.sort((a, b) => a - b)[2] as number;
    return { ms, note: `first scripts: ${Math.round(size / 1024)} KB compressed (goals: 1500 ms, 600 KB)` };
  } finally {
    await browser.close();
    await service.close();
  }
}

export const figures: Figure[] = [{ name: 'start: opening the page to the first screen', run: firstScreen }];
