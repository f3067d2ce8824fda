import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './app';
import { User } from './User';
import { COURTYARD, Viewer } from './Viewer';

/** How far a drag turns the simulated AR camera in a window 390 pixels wide. */
const PIXELS_PER_DEGREE = 3.58;
const SLOW = { timeout: 60_000 };

/** Logs in, enters the courtyard in AR and opens the game. Its creator picks it; for a visitor it has to open by itself. */
async function openGame(page: Page, name: string, visitor?: string) {
  const user = new User(page);
  const screen = new Viewer(page);
  const button = (label: string) => page.getByRole('button', { name: label, exact: true }).last();
  await user.logIn(visitor);
  page.setDefaultTimeout(SLOW.timeout);
  await user.openSpace(COURTYARD);
  await user.pressButton('ENTER AR');
  if (!visitor) {
    await button('Edit').click();
    await user.press('picker_basketball');
  }
  await page.getByPlaceholder('Name...').fill(name);
  return {
    screen,
    button,
    /** Turns the camera by degrees, and waits until it has settled. */
    async turn(left: number, up: number) {
      const from = { x: 60, y: 240 };
      await screen.swipe([
        [from, { x: from.x + left * PIXELS_PER_DEGREE, y: from.y + up * PIXELS_PER_DEGREE }],
      ]);
      await screen.waitFrames(20);
    },
    /** The button does nothing until the hoop has reached this device. */
    async join() {
      while (await button('Join Game').isVisible()) {
        await button('Join Game').tap();
        await screen.waitFrames();
      }
    },
  };
}

test('the owner places the hoop and scores, and a visitor in the game sees it', async ({ phone }) => {
  await phone.page.addInitScript(`
    window.soundsStarted = 0;
    const { start } = AudioBufferSourceNode.prototype;
    AudioBufferSourceNode.prototype.start = function () { window.soundsStarted++; start.call(this); };
  `);
  const ada = await openGame(phone.page, 'Ada');
  // From the starting view to the floor 2 m ahead, square to the hoop.
  await ada.turn(-12, -34);
  const second = await phone.openAnother();
  await new User(second.page).setFlag('editorExtensions', 'basketball');
  const bo = await openGame(second.page, 'Bo', 'window_seat');
  await phone.page.getByText('1 other player joined').waitFor();

  await ada.button('Place Hoop').tap();
  await ada.screen.waitFrames(5);
  await ada.screen.tap({ x: 195, y: 600 });
  await ada.button('Join Game').waitFor();
  await ada.join();
  await bo.join();

  await ada.turn(0, 20);
  await ada.button('Shoot').tap();
  for (const name of ['Ada: 1', 'Bo: 0']) await second.page.getByRole('status', { name }).waitFor();
  await expect.poll(() => phone.page.evaluate('window.soundsStarted'), SLOW).toBe(2);
  // The courtyard has no stored scene yet.
  expect([...phone.errors, ...second.errors].filter((error) => !error.includes('404'))).toEqual([]);
}, 300_000);
