import { expect } from 'vitest';
import { findFirefox, launchFirefox } from '../tools/browser';
import { PHONE, test } from './app';
import { redirectRelay } from './redirectRelay';
import { User } from './User';
import { Viewer } from './Viewer';

const firefox = findFirefox();
if (!firefox) {
  console.warn(
    'Skipped the test in Firefox: it needs Firefox (or FIREFOX_PATH) and, without a display, Xvfb.',
  );
}

test.skipIf(!firefox)(
  'a place recorded in Firefox is published, plays and can be edited',
  {
    timeout: 900_000,
    // Playwright's support for released versions of Firefox is experimental.
    retry: 1,
  },
  async ({ service, phone, skip, onTestFinished }) => {
    const browser = await launchFirefox(firefox ?? '', service.url).catch((error) => {
      const [reason] = error.message.split('\n');
      console.warn(`Skipped the test in Firefox: it cannot run in ${firefox}. ${reason}`);
      return skip();
    });
    onTestFinished(() => browser.close());
    const context = await browser.newContext({ viewport: PHONE, baseURL: service.url });
    await redirectRelay(context, service);
    const page = await context.newPage();
    page.setDefaultTimeout(60_000);
    const user = new User(page, 'ada@example.com');
    // React ignores what Playwright's `fill` does in this browser.
    user.fill = async (id, text) => {
      const field = page.getByTestId(id).last();
      await field.press('ControlOrMeta+a');
      await field.pressSequentially(text);
    };
    await user.simulateCamera();
    await user.signUp('ada');
    await user.waitForPlayback('popular', 0);
    await user.capture('Back yard', 'Old Harbour');
    await user.press('upload_now_button');
    await user.pressButton('Skip for now');
    await user.waitForProcessing('ada');
    await user.reloadToProfile();
    await user.openUnpublishedSpace();
    await user.publish();
    await page.reload();
    await user.press('newest_feed_button');
    expect(await user.waitForPlayback('newest', 0)).toBe('Back yard');

    // Chromium refuses videos that Firefox plays.
    const inChromium = new User(phone.page);
    await inChromium.logIn('harbour_walks');
    await inChromium.press('newest_feed_button');
    expect(await inChromium.waitForPlayback('newest', 0)).toBe('Back yard');

    await page.getByTestId('newest_space_feed').getByRole('button', { name: 'EXPLORE' }).first().click();
    const viewer = await Viewer.insideApp(page);
    await viewer.press('Edit');
    await viewer.pick('trailers');
    for (const x of [-2, 2]) {
      await viewer.setCamera({ x, y: 3, z: 3.4 }, { x: 0.4, y: 0, z: 2.4 });
      await viewer.press('+FRAME');
    }
    await viewer.press('Play');
    await viewer.press('SAVE');
  },
);
