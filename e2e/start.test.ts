import { expect } from 'vitest';
import { test } from './app';

test('the app starts without errors', async ({ phone }) => {
  await phone.page.goto('/');
  await phone.page.getByTestId('get_started_button').waitFor();
  expect(await phone.page.getByRole('link', { name: 'local inbox' }).isVisible()).toBe(false);
  expect(phone.errors).toEqual([]);
});

test('on a desktop, the page around the phone names the sample account and links to the inbox', async ({
  phone: { page },
}) => {
  await page.setViewportSize({ width: 1280, height: 800 });
  await page.goto('/');
  await page.getByText('courtyard_notes@plenoro.example').waitFor();
  const [inbox] = await Promise.all([
    page.context().waitForEvent('page'),
    page.getByRole('link', { name: 'local inbox' }).click(),
  ]);
  await inbox.waitForURL('**/inbox');
});
