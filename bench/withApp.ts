/*
 * Gives a benchmark its own running app and cleans up after it. The built web folder stays, while
 * the data folder is temporary and lasts for one call.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser } from 'playwright-core';
import { clearScene } from '../e2e/clearScene';
import { COURTYARD } from '../e2e/Viewer';
import { build, LOCAL_BUILD } from '../scripts/build.mjs';
import { type RunningService, startService } from '../service/startService';
import { Store } from '../service/store/Store';
import { launchBrowser } from '../tools/browser';

/** Runs `work` with the built app, a freshly seeded service and a browser. */
export async function withApp<T>(
  work: (app: { url: string; service: RunningService; webFolder: string; browser: Browser }) => Promise<T>,
  fill?: (store: Store) => void,
): Promise<T> {
  const webFolder: string = await build('web', LOCAL_BUILD);
  const dataFolder = await mkdtemp(join(tmpdir(), 'plenoro-'));
  const service = await startService({ port: 0, dataFolder, webFolder });
  // The viewer benchmarks measure a place without objects.
  clearScene(dataFolder, COURTYARD);
  // Extra data goes in through a separate `Store` on the same folder, in one transaction, and that
  // store is closed before `work` starts.
  if (fill) {
    const store = new Store(dataFolder);
    store.transaction(() => fill(store));
    store.close();
  }
  const browser = await launchBrowser();
  try {
    // The `await` is needed: without it, `finally` would shut everything down while `work` is
    // still running.
    return await work({ url: service.url, service, webFolder, browser });
  } finally {
    await browser.close();
    await service.close();
    await rm(dataFolder, { recursive: true, force: true });
  }
}
