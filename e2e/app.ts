import { mkdir, mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Browser, BrowserContext, Page } from 'playwright-core';
import { test as base, inject } from 'vitest';
import { type RunningService, startService } from '../service/startService';
import { releaseFiles } from '../service/testing/releaseFiles';
import { launchBrowser } from '../tools/browser';
import { clearScene } from './clearScene';
import { redirectRelay } from './redirectRelay';
import { COURTYARD } from './Viewer';

export const PHONE = { width: 390, height: 844 };
const SCREENSHOT_FOLDER = '.build/failed';

export interface Phone {
  page: Page;
  /** Console errors, including uncaught exceptions. */
  errors: string[];
  warnings: string[];
  /** The URLs requested from any host but the local service's. */
  outsideRequests: string[];
  /** Opens another phone on the same service, with its own storage. */
  openAnother(): Promise<Phone>;
}

interface Fixtures {
  service: RunningService & { dataFolder: string };
  browser: Browser;
  phone: Phone;
}

async function openPhone(
  browser: Browser,
  service: RunningService,
  contexts: BrowserContext[],
): Promise<Phone> {
  const context = await browser.newContext({
    viewport: PHONE,
    baseURL: service.url,
    hasTouch: true,
    permissions: ['camera', 'geolocation', 'clipboard-read', 'clipboard-write'],
    geolocation: { latitude: 52.52, longitude: 13.405 },
  });
  contexts.push(context);
  await redirectRelay(context, service);
  const page = await context.newPage();
  page.setDefaultTimeout(15_000);
  const errors: string[] = [];
  const warnings: string[] = [];
  const outsideRequests: string[] = [];
  const noteRequest = (url: string) => {
    // A blob or data URL has no host.
    const { hostname } = new URL(url);
    if (hostname && hostname !== new URL(service.url).hostname) outsideRequests.push(url);
  };
  context.on('request', (request) => noteRequest(request.url()));
  page.on('websocket', (socket) => noteRequest(socket.url()));
  page.on('pageerror', (error) => errors.push(error.message));
  page.on('console', (message) => {
    if (message.type() === 'error') errors.push(message.text());
    if (message.type() === 'warning') warnings.push(message.text());
  });
  return {
    page,
    errors,
    warnings,
    outsideRequests,
    openAnother: () => openPhone(browser, service, contexts),
  };
}

async function saveScreenshots(test: string, contexts: BrowserContext[]): Promise<void> {
  await mkdir(SCREENSHOT_FOLDER, { recursive: true });
  const name = test.replace(/\W+/g, '-').slice(0, 80);
  for (const [index, context] of contexts.entries()) {
    const path = join(SCREENSHOT_FOLDER, `${name}-${index + 1}.png`);
    await context.pages()[0]?.screenshot({ path });
    console.error(`Screenshot: ${path}`);
  }
}

/** An end-to-end test with its own seeded service and a fresh phone. */
export const test = base.extend<Fixtures>({
  service: [
    async ({ task: _ }, use) => {
      const dataFolder = await mkdtemp(join(tmpdir(), 'plenoro-'));
      const service = await startService({ port: 0, dataFolder, webFolder: inject('webFolder') });
      // Most tests edit the courtyard, and many wait for a still view.
      clearScene(dataFolder, COURTYARD);
      await use({ ...service, dataFolder });
      await service.close();
      await releaseFiles();
      await rm(dataFolder, { recursive: true, force: true });
    },
    { scope: 'test' },
  ],
  browser: [
    async ({ task: _ }, use) => {
      const browser = await launchBrowser();
      await use(browser);
      await browser.close();
    },
    { scope: 'test' },
  ],
  phone: async ({ service, browser, task }, use) => {
    const contexts: BrowserContext[] = [];
    const phone = await openPhone(browser, service, contexts);
    await use(phone);
    if (task.result?.state === 'fail') await saveScreenshots(task.name, contexts);
    for (const context of contexts) await context.close();
  },
});
