import { mkdtemp, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { build, LOCAL_BUILD } from '../scripts/build.mjs';
import { startService } from '../service/startService';
import { launchBrowser } from '../tools/browser';
import type { Figure } from './Figure';

/** From opening the page to the first text on it, with a service that runs already. The floor is bare text. */
async function firstScreen() {
  const webFolder: string = await build('web', LOCAL_BUILD);
  const dataFolder = await mkdtemp(join(tmpdir(), 'plenoro-'));
  const service = await startService({ port: 0, dataFolder, webFolder });
  const browser = await launchBrowser();
  try {
    /** Until there is text, on a phone that has never been here. */
    const open = async (path: string) => {
      const context = await browser.newContext({ viewport: { width: 390, height: 844 } });
      const page = await context.newPage();
      const start = performance.now();
      await page.goto(service.url + path);
      await page.waitForFunction(() =>
        (document.getElementById('root') ?? document.body).textContent?.trim(),
      );
      const ms = performance.now() - start;
      await context.close();
      return ms;
    };
    const times: number[] = [];
    const floors: number[] = [];
    for (let i = 0; i < 5; i += 1) {
      times.push(await open('/'));
      floors.push(await open('/health'));
    }
    const [ms, floorMs] = [times, floors].map((each) => each.sort((a, b) => a - b)[2]) as [number, number];
    const page = await readFile(join(webFolder, 'index.html'), 'utf8');
    const scripts = [...page.matchAll(/<script src="([^"]+)"/g)].map(([, path]) =>
      join(webFolder, path as string),
    );
    const sizes = await Promise.all(scripts.map(async (path) => gzipSync(await readFile(path)).length));
    const size = sizes.reduce((all, one) => all + one, 0);
    return {
      ms,
      floorMs,
      note: `first scripts: ${Math.round(size / 1024)} KB compressed (goals: 1500 ms, 600 KB)`,
    };
  } finally {
    await browser.close();
    await service.close();
    await rm(dataFolder, { recursive: true, force: true });
  }
}

export const figures: Figure[] = [{ name: 'start: opening the page to the first screen', run: firstScreen }];
