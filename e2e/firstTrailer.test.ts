import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './app';
import { User } from './User';
import { COURTYARD } from './Viewer';

const GRAPHQL = '**/graphql';

/** Logs in. Resolves to the spaces of the popular feed. */
async function logIn(page: Page): Promise<Array<{ id: string; trailerPlaybackID: string }>> {
  await new User(page).logIn();
  const query = '{ getSpaceFeed(filters: { type: BEST }) { edges { node { id trailerPlaybackID } } } }';
  const { data } = await (await page.request.post('/graphql', { data: { query } })).json();
  return data.getSpaceFeed.edges.map(({ node }: { node: object }) => node);
}

/** Reloads with the app's scripts held back until a trailer plays. Returns that element and the release function. */
async function reloadToTrailer(page: Page) {
  let startApp = () => {};
  const started = new Promise<void>((resolve) => {
    startApp = resolve;
  });
  await page.route('**/*.js', (route) => started.then(() => route.continue()));
  await page.reload({ waitUntil: 'commit' });
  const video = await page.waitForSelector('video');
  await page.waitForFunction((element) => element.currentTime > 0, video);
  return { video, startApp };
}

test('the first unblocked trailer plays before the app, which takes it over in place', async ({
  phone: { page, errors },
}) => {
  const [blocked, next] = await logIn(page);
  await page.evaluate((id) => localStorage.setItem(`plenoro/${id}`, 'BLOCKED'), blocked?.id);
  const { video, startApp } = await reloadToTrailer(page);
  expect(await video.getAttribute('src')).toContain(next?.trailerPlaybackID);
  const box = await video.boundingBox();
  await video.evaluate((element) =>
    element.addEventListener('emptied', () => console.error('The trailer was reloaded')),
  );

  startApp();
  await page.waitForFunction((element) => element.closest('[data-testid="popular_space_feed"]'), video);
  expect(await video.boundingBox()).toEqual(box);
  await page.waitForFunction((element) => !element.paused, video);
  expect(errors).toEqual([]);
  // Nothing is left over the controls.
  await new User(page).press('newest_feed_button');
});

test('the trailer makes way when the app then fails to load the user or loses the session', async ({
  phone: { page },
}) => {
  await logIn(page);
  for (const [status, button] of [
    [400, 'retry_button'],
    [403, 'get_started_button'],
  ] as const) {
    await page.unrouteAll();
    const { startApp } = await reloadToTrailer(page);
    await page.route(GRAPHQL, (route) => route.fulfill({ status, json: {} }));
    startApp();
    // A lost session is also announced, over the screen.
    if (status === 403) await page.getByRole('button', { name: 'OK' }).click();
    await page.getByTestId(button).click({ trial: true });
    expect(await page.locator('video[src*=".m3u8"]').count()).toBe(0);
  }
});

test('no trailer plays ahead of a link or a refused session', async ({ phone: { page, errors } }) => {
  await logIn(page);
  await page.addInitScript(() => {
    const report = ({ target }: Event) => (target as Element).closest('#root') || console.error('early');
    document.addEventListener('loadstart', report, true);
  });
  const user = new User(page);
  await user.openSpace(COURTYARD);
  await page.route(GRAPHQL, (route) => route.fulfill({ status: 403, json: {} }));
  await page.goto('/');
  await user.waitFor('get_started_button');
  expect(errors).not.toContain('early');
});
