import { expect } from 'vitest';
import { test } from './app';

test('pages follow the mouse, also when grabbed in mid-animation', async ({ phone }) => {
  const { page } = phone;
  await page.goto('/debug/gallery');
  const pages = page.getByTestId('horizontal_swiper');
  await pages.scrollIntoViewIfNeeded();
  const { y, height } = (await pages.boundingBox()) ?? { y: 0, height: 0 };
  const moveTo = (x: number) => page.mouse.move(x, y + height / 2);
  /** Drags to the left, and returns the page offsets from the first move that the swiper handled. */
  const drag = async () => {
    await moveTo(300);
    await page.mouse.down();
    await moveTo(290);
    const offsets: number[] = [];
    for (const x of [280, 260, 180]) {
      await moveTo(x);
      await page.evaluate(() => new Promise(requestAnimationFrame));
      offsets.push((await pages.boundingBox())?.x ?? 0);
    }
    await page.mouse.up();
    return offsets.map((offset) => Math.round(offset - (offsets[0] ?? 0)));
  };
  expect(await drag()).toEqual([0, -20, -100]);
  expect(await drag()).toEqual([0, -20, -100]);
  await expect.poll(async () => (await pages.boundingBox())?.x).toBe(-780);
});

test('a horizontal list renders its visible items', async ({ phone: { page } }) => {
  await page.goto('/debug/panel-kit');
  const items = page.getByTestId('sideways').getByRole('button');
  await expect.poll(() => items.count()).toBeGreaterThan(3);
});
