import { launchBrowser } from '../tools/browser';

/** Saves a screenshot: `npx tsx e2e/look.ts URL FILE.png [WIDTHxHEIGHT] [WAIT_MS]`. */
const [url, file, size = '390x844', wait = '1500'] = process.argv.slice(2);
if (!url || !file) throw new Error('usage: look.ts URL FILE.png [WIDTHxHEIGHT] [WAIT_MS]');
const [width = 390, height = 844] = size.split('x').map(Number);
const browser = await launchBrowser();
try {
  const page = await browser.newPage({ viewport: { width, height }, deviceScaleFactor: 2 });
  page.on('console', (message) => console.log(`[${message.type()}] ${message.text()}`));
  page.on('pageerror', (error) => console.log(`[uncaught] ${error.message}`));
  await page.goto(url, { waitUntil: 'load', timeout: 120_000 });
  await page.waitForTimeout(Number(wait));
  await page.screenshot({ path: file });
} finally {
  await browser.close();
}
