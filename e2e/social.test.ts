import { stat } from 'node:fs/promises';
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { idOf } from '../service/seed/ids';
import { test } from './app';
import { click, User } from './User';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });

/** A button of the visible space. The neighbouring spaces and feeds have the same buttons. */
const overlayButton = (page: Page, name: 'comment' | 'share') =>
  page.getByTestId(new RegExp(`_${name}_button_0$`)).and(button(page, /./));

/** Follows a link to the sample account's space with two pages of comments. */
async function openLemonCourt(page: Page): Promise<void> {
  await new User(page).logIn();
  await page.goto(`/?link=${new URL(`/space/${idOf('space', 'courtyard-morning')}`, page.url())}`);
  await page.getByTestId('singleton_space_feed_container').waitFor();
  await page.getByTestId('space_feed_container').waitFor({ state: 'detached' });
}

test('a user pages through comments, posts one with a mention, likes it and swipes to delete it', async ({
  phone: { page, errors },
}) => {
  const user = new User(page);
  await openLemonCourt(page);
  await click(overlayButton(page, 'comment'));
  await user.waitForText('23 Comments');
  const comments = page.getByTestId('comment');
  await comments.first().hover();
  await expect
    .poll(async () => {
      await page.mouse.wheel(0, 2000);
      return page.getByText('That blue door is perfect.').count();
    })
    .toBe(1);

  const input = page.getByTestId('comment_input');
  await input.pressSequentially('Thanks @lemon');
  await button(page, '@lemon_and_tile').click();
  await page.keyboard.type('for the tiles');
  await user.press('post_comment_button');
  await user.waitForText('24 Comments');
  const posted = comments.filter({ hasText: 'Thanks @lemon_and_tile for the tiles' });
  // The mention becomes a link once the service has stored the comment.
  await posted.getByRole('link', { name: '@lemon_and_tile' }).waitFor();
  await posted.getByLabel('Like comment').click();
  await posted.getByText('1 like').waitFor();

  await posted.hover({ position: { x: 300, y: 20 } });
  await page.mouse.down();
  await page.mouse.move(100, (await posted.boundingBox())?.y ?? 0, { steps: 8 });
  await page.mouse.up();
  await button(page, 'Delete comment').click();
  await user.waitForText('23 Comments');
  await user.press('comments_close_button');
  await input.waitFor({ state: 'detached' });
  expect(errors).toEqual([]);
});

test('a creator downloads the video and a mesh link, and a copied link opens the space', async ({
  phone: { page, errors },
}) => {
  const user = new User(page);
  const clipboard = () => page.evaluate(() => navigator.clipboard.readText());
  const share = async (action: string) => {
    await button(page, 'Cancel').waitFor({ state: 'detached' });
    await click(overlayButton(page, 'share'));
    await button(page, action).click();
  };
  await openLemonCourt(page);

  const [download] = await Promise.all([page.waitForEvent('download'), share('Download Video')]);
  expect(download.suggestedFilename()).toMatch(/^Lemon-Court-before-ten-\w+\.mp4$/);
  expect((await stat(await download.path())).size).toBeGreaterThan(10_000);

  await share('Download Mesh');
  await user.press('gltf-zip_button');
  await button(page, 'Copy').click();
  await expect.poll(clipboard).toMatch(/gltf\.zip$/);

  await share('Copy Link');
  await expect.poll(clipboard).toMatch(/\/s\/\w{22}$/);
  await page.goto(`/?link=${await clipboard()}`);
  await page.getByTestId('singleton_space_feed_container').getByText('Lemon Court before ten').waitFor();
  expect(errors).toEqual([]);
});

test('closed drawers do not block presses after the window grows', async ({ phone: { page } }) => {
  await page.setViewportSize({ width: 390, height: 700 });
  const user = new User(page);
  await user.logIn();
  await click(overlayButton(page, 'share'));
  await user.waitFor('share_close_button');
  await page.setViewportSize({ width: 390, height: 844 });
  await user.press('share_close_button', 'search_button');
  await user.waitFor('search_screen');
});

test('a reported space leaves the feed, also after a reload', async ({ phone: { page, errors } }) => {
  const user = new User(page);
  await user.logIn('plenoro');
  const firstName = page.getByTestId(/popular.*_space_name_0$/i);
  const reported = await firstName.innerText();
  await click(overlayButton(page, 'share'));
  await button(page, 'Report this capture').click();
  await page.getByRole('link', { name: 'Community Guidelines' }).click();
  await user.waitFor('communityGuidelines_webview');
  await user.press('close_button', 'report_email_button');
  await user.waitForText(`Subject: Moderation for ${reported}`);
  await page.getByRole('alertdialog').getByText('Cancel').click();

  await expect.poll(() => firstName.innerText()).not.toBe(reported);
  expect(
    await page.getByTestId('report_email_button').or(page.getByTestId('share_close_button')).count(),
  ).toBe(0);
  const next = await firstName.innerText();
  await page.reload();
  await expect.poll(() => firstName.innerText()).toBe(next);
  expect(errors).toEqual([]);
});

test('a search finds places, users and tags, and is restored after returning from a result', async ({
  phone: { page, errors },
}) => {
  const user = new User(page);
  const tab = (name: string) => page.getByRole('tab', { name }).click();
  const results = page.getByTestId('search_results').getByRole('button');
  await user.logIn();
  await user.press('search_button');
  await user.waitForText('Suggested');
  await user.fill('search_input', 'harbour');
  await expect.poll(() => results.count()).toBe(1);

  await tab('People');
  const follow = page.getByTestId('follow_button_harbour_walks');
  const before = await follow.innerText();
  await follow.click();
  await expect.poll(() => follow.innerText()).not.toBe(before);

  await tab('Tags');
  await results.first().click();
  await user.waitFor('hashtag_space_feed_container');
  await page.getByTestId('search_screen').waitFor({ state: 'detached' });
  await page.goBack();
  await page.getByRole('tab', { name: 'Tags', selected: true }).waitFor();
  expect(await page.getByTestId('search_input').inputValue()).toBe('harbour');
  await page.getByTestId('hashtag_space_feed_container').waitFor({ state: 'detached' });
  await user.press('search_cancel_button');
  await page.getByTestId('search_screen').waitFor({ state: 'detached' });
  expect(errors).toEqual([]);
});

test('an announcement stays until it is acknowledged, and a new one arrives live', async ({
  phone: { page, errors },
}) => {
  const user = new User(page);
  const card = page.getByTestId('announcement');
  await user.logIn('courtyard_notes', { announcements: true });
  await button(page, 'Learn More').click();
  await page
    .frameLocator('iframe')
    .getByRole('heading', { name: /guidelines/i })
    .waitFor();
  await card.waitFor({ state: 'detached' });
  await page.goBack();
  await button(page, 'OKAY').click();
  await card.waitFor({ state: 'detached' });

  await page.request.post('/inbox/announcement');
  await card.getByText('News from Plenoro').waitFor();
  await button(page, 'OKAY').click();
  await card.waitFor({ state: 'detached' });
  expect(errors).toEqual([]);
});

test('map snapshots show land and sea, and release their WebGL context', async ({
  phone: { page, errors },
}) => {
  await page.goto('/debug/map');
  const snapshots = page.getByTestId('map_snapshot').locator('img[src^="blob:"]');
  await snapshots.nth(2).waitFor({ timeout: 45_000 });
  const landFractions = await snapshots.evaluateAll((images: HTMLImageElement[]) =>
    Promise.all(
      images.map(async (image) => {
        await image.decode();
        const context = new OffscreenCanvas(20, 20).getContext('2d');
        context?.drawImage(image, 0, 0, 20, 20);
        const channels = context?.getImageData(0, 0, 20, 20).data ?? [];
        return [...channels].filter((value, index) => index % 4 === 0 && value > 40).length / 400;
      }),
    ),
  );
  for (const share of landFractions) expect(Math.abs(share - 0.5)).toBeLessThan(0.45);
  // Only the feed map is left.
  await expect.poll(() => page.locator('canvas').count()).toBe(1);
  expect(errors).toEqual([]);
});
