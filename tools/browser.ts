import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import sparticuz from '@sparticuz/chromium';
import { type Browser, chromium } from 'playwright-core';

const INSTALLED = [
  '/usr/bin/chromium',
  '/usr/bin/chromium-browser',
  '/usr/bin/google-chrome',
  '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
];

/** The browser for tests: `BROWSER_PATH` if set, otherwise the one packaged with npm, or a system one. */
async function executablePath(): Promise<string | undefined> {
  if (process.env.BROWSER_PATH) return process.env.BROWSER_PATH;
  // The packaged browser is built for Linux x64 only.
  if (process.platform === 'linux' && process.arch === 'x64') return sparticuz.executablePath();
  return INSTALLED.find(existsSync);
}

/** Returns a one-line error with advice if no browser can be launched. */
export async function checkBrowser(): Promise<string | undefined> {
  const path = await executablePath();
  const advice = 'Install Chromium, or set its path: BROWSER_PATH=/path/to/chromium npm test';
  if (!path) return `The tests need a browser, and none was found. ${advice}`;
  const { error, status, stderr } = spawnSync(path, ['--version'], { encoding: 'utf8' });
  if (status === 0) return undefined;
  const reason = error ? 'was not found' : `does not start (${stderr.trim()})`;
  return `The tests need a browser, and ${path} ${reason}. ${advice}`;
}

/** Launches a headless browser with software WebGL, a fake camera and no background networking. */
export async function launchBrowser(): Promise<Browser> {
  return chromium.launch({
    executablePath: await executablePath(),
    headless: true,
    args: [
      '--disable-quic',
      '--disable-background-networking',
      '--disable-component-update',
      '--disable-sync',
      '--use-gl=angle',
      '--use-angle=swiftshader',
      '--enable-unsafe-swiftshader',
      '--ignore-gpu-blocklist',
      '--use-fake-device-for-media-stream',
      '--use-fake-ui-for-media-stream',
      '--autoplay-policy=no-user-gesture-required',
    ],
  });
}
