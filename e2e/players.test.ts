import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './app';
import { User } from './User';
import { COURTYARD, Viewer } from './Viewer';

const FLOOR = { x: 195, y: 430 };

/** Logs in as the courtyard's creator, and opens it in a single-space feed. */
async function openCourtyardFeed(page: Page): Promise<User> {
  const user = new User(page);
  await user.setFlag('editorExtensions', 'demo');
  await user.logIn();
  await user.openSpace(COURTYARD);
  return user;
}

test('edits survive closing the player, and a failed save lets the creator stay', async ({
  phone,
  service,
}) => {
  const { page } = phone;
  const user = await openCourtyardFeed(page);
  await user.pressButton('EXPLORE');
  const viewer = await Viewer.insideApp(page);
  await viewer.press('Edit');
  await viewer.frame.getByTestId('picker_demo').click();
  await viewer.setCamera({ x: 0, y: 3, z: 4.5 }, { x: 0, y: 0, z: 2.5 });
  // Before the edit, so that a periodic save fails too.
  await page.route('**/api/layers/**', (route) => route.fulfill({ status: 403 }));
  await viewer.swipe([[await viewer.centerOf('demo_box'), FLOOR]]);
  await user.waitFor('save_button');

  await page.goBack();
  await user.waitForText('Your changes are not saved');
  await page.getByText('Stay').click();
  await page.unrouteAll();

  await user.press('save_button');
  await user.press('not_now_button');
  await page.getByTestId('remote_play_screen').waitFor({ state: 'detached' });
  const visitor = await Viewer.openAsVisitor((await phone.openAnother()).page, service);
  expect(await visitor.boxes()).toHaveLength(1);
}, 180_000);

test('a link in the viewer opens in a drawer that can retry, or goes to the mail app', async ({ phone }) => {
  const { page } = phone;
  const user = await openCourtyardFeed(page);
  await user.pressButton('EXPLORE');
  const { frame } = await Viewer.insideApp(page);
  const follow = (href: string) =>
    frame.evaluate(
      (href) => document.body.appendChild(Object.assign(document.createElement('a'), { href })).click(),
      href,
    );

  await follow('mailto:keeper@example.test');
  await user.waitForText('To: keeper@example.test');
  await page.getByText('Cancel').click();

  const site = 'https://example.test/';
  await page.route(site, (route) => route.abort());
  await follow(site);
  await user.waitForText("We couldn't load this page.");
  await page.route(site, (route) => route.fulfill({ contentType: 'text/html', body: 'Opening hours' }));
  await user.press('retry_button');
  await page.frameLocator(`[src="${site}"]`).getByText('Opening hours').waitFor();
  await user.waitFor('open_in_browser');
}, 180_000);

test('an object placed in AR is saved when the app is put away, and on leaving', async ({
  phone,
  service,
}) => {
  const { page } = phone;
  const user = await openCourtyardFeed(page);
  // Without the mesh of the space's place, no other place is shown.
  await page.route('**/lod-0.gltf', (route) => route.fulfill({ status: 404 }));
  await user.pressButton('ENTER AR');
  await user.waitForText('Something went wrong');
  await page.unroute('**/lod-0.gltf');
  await user.leaveAR();

  await user.pressButton('ENTER AR');
  await page.getByRole('button', { name: 'Edit', exact: true }).click({ timeout: 60_000 });
  await user.press('picker_demo');
  const touches = new Viewer(page);
  await touches.swipe([[await touches.centerOf('demo_box'), { x: 195, y: 560 }]]);
  const putAway = (isHidden: boolean) =>
    page.evaluate((value) => {
      const visibilityState = value ? 'hidden' : 'visible';
      Object.defineProperty(document, 'visibilityState', { value: visibilityState, configurable: true });
      document.dispatchEvent(new Event('visibilitychange'));
    }, isHidden);
  await putAway(true);
  const scene = `${service.url}/api/layers/composer/blobs/space_${COURTYARD}_composer`;
  await expect.poll(async () => (await fetch(scene)).text()).toContain('BoxGeometryComponent');
  await putAway(false);

  await touches.swipe([[await touches.centerOf('demo_box'), { x: 120, y: 560 }]]);
  await user.leaveAR();
  const visitor = await Viewer.openAsVisitor((await phone.openAnother()).page, service);
  expect(await visitor.boxes()).toHaveLength(2);
}, 180_000);
