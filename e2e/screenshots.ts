import type { Page } from 'playwright-core';
import { withApp } from '../bench/withApp';
import { redirectRelay } from './redirectRelay';
import { User } from './User';
import { sampleSpace, Viewer } from './Viewer';

// Takes the README's screenshots: `npx tsx e2e/screenshots.ts`.

async function save(page: Page, name: string): Promise<void> {
  const path = `docs/screenshots/${name}.jpg`;
  await page.screenshot({ path, type: 'jpeg', quality: 78 });
  console.log(path);
}

await withApp(async ({ service, browser }) => {
  const context = await browser.newContext({
    viewport: { width: 390, height: 800 },
    deviceScaleFactor: 1.5,
    baseURL: service.url,
    hasTouch: true,
    permissions: ['camera', 'geolocation'],
  });
  await redirectRelay(context, service);
  // Records a sample place instead of the test browser's fake camera.
  await context.addInitScript(() => {
    localStorage.setItem('plenoro/ar.camera', 'off');
    localStorage.setItem('plenoro/ar.place', 'garden');
  });
  const page = await context.newPage();
  page.setDefaultTimeout(120_000);
  const user = new User(page);

  await user.logIn('harbour_walks');
  await page.waitForFunction(() =>
    [...document.querySelectorAll('video')].some((video) => video.currentTime > 1),
  );
  await save(page, 'feed');

  await user.openSpace(sampleSpace('harbour-evening'));
  await user.pressButton('EXPLORE');
  const viewer = await Viewer.insideApp(page);
  await viewer.waitFrames(20);
  await save(page, 'viewer');

  await viewer.press('Edit');
  await viewer.press('Objects');
  await viewer.press('Lucky');
  await viewer.waitFrames(10);
  await save(page, 'editor');

  await page.goto('/');
  await user.press('middle_button');
  await user.waitFor('capture_guidance');
  await user.press('record_button', 'skip_tip_button');
  // Look to the side and back, so that the minimap shows something.
  for (const [from, to] of [
    [50, 340],
    [340, 50],
  ] as const) {
    await page.mouse.move(from, 400);
    await page.mouse.down();
    await page.mouse.move(to, 400, { steps: 10 });
    await page.mouse.up();
    await new Viewer(page).waitFrames(40);
  }
  await save(page, 'capture');
});
