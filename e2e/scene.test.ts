import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './app';

interface BallOnScreen {
  x: number;
  y: number;
  pixels: number;
  /** The number of pixels in which nothing is rendered. */
  emptyPixels: number;
}

/** Returns the position and size of the pink ball on screen. */
async function findBall(page: Page): Promise<BallOnScreen> {
  const screenshot = (await page.screenshot()).toString('base64');
  return page.evaluate(async (base64) => {
    const image = new Image();
    image.src = `data:image/png;base64,${base64}`;
    await image.decode();
    const { width, height } = image;
    const context = Object.assign(document.createElement('canvas'), { width, height }).getContext('2d');
    if (!context) throw new Error('No 2D canvas context');
    context.drawImage(image, 0, 0);
    const { data } = context.getImageData(0, 0, width, height);
    const sum = { x: 0, y: 0, pixels: 0, emptyPixels: 0 };
    for (let i = 0; i < data.length; i += 4) {
      const [red = 0, green = 0, blue = 0] = data.subarray(i, i + 3);
      if (red === 16 && green === 16 && blue === 20) sum.emptyPixels++;
      if (red < 215 || green > 70 || blue < 160) continue;
      sum.x += (i / 4) % width;
      sum.y += Math.floor(i / 4 / width);
      sum.pixels++;
    }
    return { ...sum, x: sum.x / sum.pixels, y: sum.y / sum.pixels };
  }, screenshot);
}

const isAt = (point: { x: number; y: number }) => (ball: BallOnScreen) =>
  Math.hypot(ball.x - point.x, ball.y - point.y) < 6;

/** Waits until the ball has stopped moving and meets the condition. */
async function waitForBall(page: Page, condition: (ball: BallOnScreen) => boolean): Promise<BallOnScreen> {
  let last = await findBall(page);
  await expect
    .poll(
      async () => {
        const ball = await findBall(page);
        const isStill = Math.hypot(ball.x - last.x, ball.y - last.y) < 1;
        last = ball;
        return isStill && condition(ball);
      },
      { timeout: 40_000 },
    )
    .toBe(true);
  return last;
}

test('a layer runs over a walkable place, and its ball follows mouse and touch', async ({ phone }) => {
  const { page, errors } = phone;
  // A small viewport keeps software rendering fast.
  await page.setViewportSize({ width: 240, height: 440 });
  await page.addInitScript(() => localStorage.setItem('plenoro/ar.camera', 'off'));
  await page.goto('/debug/layer');
  const start = await waitForBall(page, ({ pixels }) => pixels > 300);
  // An occluder shows the place behind it.
  expect(start.emptyPixels).toBeLessThan(20);

  const left = { x: start.x - 60, y: start.y - 20 };
  await page.mouse.move(start.x, start.y);
  await page.mouse.down();
  await page.mouse.move(left.x, left.y, { steps: 5 });
  await page.mouse.up();
  await waitForBall(page, isAt(left));

  const finger = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints });
  const right = { x: left.x + 80, y: left.y };
  await touch('touchStart', left);
  for (const dx of [20, 50, 80]) await touch('touchMove', { x: left.x + dx, y: left.y });
  await touch('touchEnd');
  const ball = await waitForBall(page, isAt(right));

  // Dragging beside the ball turns the camera and leaves the ball in place.
  await page.mouse.move(60, 140);
  await page.mouse.down();
  await page.mouse.move(90, 140, { steps: 3 });
  await page.mouse.up();
  await waitForBall(page, ({ x }) => x > right.x + 10);

  await page.keyboard.down('ArrowDown');
  await expect
    .poll(async () => (await findBall(page)).pixels, { timeout: 40_000 })
    .toBeLessThan(ball.pixels * 0.8);
  await page.keyboard.up('ArrowDown');
  expect(errors).toEqual([]);
}, 180_000);
