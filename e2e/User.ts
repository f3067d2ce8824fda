import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';

const EMAIL = 'newcomer@example.com';
const POLL = { timeout: 30_000 };
export const BIRTHDAY = '01011990';

/**
 * Clicks a control that may be part of a feed's item. While the feed slides in or a drawer still covers it,
 * Playwright retries and scrolls the control to the window's edges, which would page the feed.
 */
export async function click(control: Locator): Promise<void> {
  const isInFeed = await control.evaluate(
    (element) => element.closest('[data-testid$="_space_feed"]') !== null,
  );
  await control.click({ scroll: isInFeed ? 'none' : 'auto' });
}

/** Drives the app as a user would. */
export class User {
  constructor(
    readonly page: Page,
    public email = EMAIL,
  ) {}

  /** While a screen slides in, the one below is still mounted. */
  private find = (id: string) => this.page.getByTestId(id).last();

  waitFor = (id: string) => this.find(id).waitFor();
  waitForText = (text: string) => this.page.getByText(text).last().waitFor();
  fill = (id: string, text: string) => this.find(id).fill(text);

  /** Presses a button by its accessible name. */
  pressButton = (name: string) => click(this.page.getByRole('button', { name, exact: true }).last());

  async press(...ids: string[]): Promise<void> {
    for (const id of ids) await click(this.find(id));
  }

  /** Waits until the transition to a screen has ended: the navigator refuses changes before that. */
  async waitForScreen(name: string): Promise<void> {
    await this.page.waitForFunction(
      (expected) => {
        const ids = [...document.querySelectorAll<HTMLElement>('[data-testid^="screen_"]')].map(
          (element) => element.dataset.testid,
        );
        return ids.filter((id) => /^screen_[A-Z_]+$/.test(id ?? '')).join() === expected;
      },
      `screen_${name}`,
      { timeout: 30_000 },
    );
  }

  async submitField(id: string, text: string): Promise<void> {
    await this.fill(id, text);
    await this.press('next_button');
  }

  async submitEmail(email = this.email): Promise<void> {
    await this.find('phone_input').or(this.find('email_input')).waitFor();
    if (!(await this.find('email_input').isVisible())) {
      await this.page.getByText('Email', { exact: true }).click();
    }
    await this.submitField('email_input', email);
  }

  /** Returns the newest code sent to this user. */
  async readCode(): Promise<string> {
    await this.waitFor('code_screen');
    const response = await this.page.request.get('/inbox/state');
    const { codes }: { codes: Array<{ sentTo: string; code: string }> } = await response.json();
    return codes.find(({ sentTo }) => sentTo === this.email)?.code ?? '';
  }

  /** Sets a flag of the service. Without a value, the app's default applies. */
  async setFlag(name: string, value?: unknown): Promise<void> {
    await this.page.request.post('/inbox/flags', { data: { name, value } });
  }

  /** Logs in as a sample account and waits for the feed. The sample announcement would cover it. */
  async logIn(username = 'courtyard_notes', { announcements = false } = {}): Promise<void> {
    this.email = `${username}@plenoro.example`;
    await this.setFlag('enableAnnouncementModals', announcements);
    await this.page.goto('/');
    await this.press('get_started_button', 'login_button');
    await this.submitEmail();
    await this.fill('code_input', await this.readCode());
    await this.waitFor('screen_SPACE_FEED');
  }

  /** Follows a link to a space, which opens a feed of that one space. */
  async openSpace(spaceID: string): Promise<void> {
    const link = new URL(`/space/${spaceID}`, this.page.url()).href;
    await this.page.goto(`/?link=${encodeURIComponent(link)}`);
    await this.waitFor('screen_SINGLETON_SPACE_FEED');
  }

  async beginSignUp(url = '/'): Promise<void> {
    await this.page.goto(url);
    await this.press('get_started_button', 'signup_button');
    await this.submitField('birthday_input', BIRTHDAY);
    await this.submitEmail();
  }

  async signUp(username: string): Promise<void> {
    await this.beginSignUp();
    await this.fill('code_input', await this.readCode());
    await this.fill('name_input', 'Newcomer');
    await this.submitField('username_input', username);
  }

  async reloadToProfile(): Promise<void> {
    await this.page.reload();
    await this.press('my_user_button');
    await this.waitForScreen('PROFILE');
  }

  async openSettings(): Promise<void> {
    await this.press('my_user_button');
    await this.waitForScreen('PROFILE');
    await this.press('go_to_settings_btn');
    await this.waitForScreen('SETTINGS');
  }

  /** Waits until this item is in position and only its trailer is playing. Returns the name of its space. */
  async waitForPlayback(feed: string, index: number): Promise<string> {
    const list = this.page.getByTestId(`${feed}_space_feed`);
    const state = () =>
      list.evaluate((element) => {
        const videos = [...document.querySelectorAll('video')];
        const playing = videos.filter((video) => !video.paused && video.currentTime > 0);
        const offsets = playing
          .map((video) => video.getBoundingClientRect())
          .map(({ x, y }) => Math.round(Math.hypot(x, y)));
        return {
          index: element.scrollTop / element.clientHeight,
          offsets,
          tooManyPlayers: videos.length > 3,
        };
      });
    await expect.poll(state, POLL).toEqual({ index, offsets: [0], tooManyPlayers: false });
    return this.page.getByTestId(`${feed}_space_feed_space_name_${index}`).innerText();
  }

  /** Sends a push notification that leads to the profile of the sender, and waits until the app has received it. */
  async receivePush(title: string, username: string): Promise<void> {
    const response = await this.page.request.get('/inbox/state');
    const { notifications }: { notifications: Array<{ id: string; receiver: string }> } =
      await response.json();
    const notificationID = notifications.find(({ receiver }) => receiver === username)?.id;
    const push = async () => {
      const sent = await this.page.request.post('/inbox/push', { data: { title, body: '', notificationID } });
      return (await sent.json()).heard;
    };
    await expect.poll(push).toBe(1);
  }

  /** From the next page load on, the camera shows a sample place, and a few frames make a capture. */
  async simulateCamera(): Promise<void> {
    await this.page.addInitScript(() => {
      localStorage.setItem('plenoro/ar.camera', 'off');
      localStorage.setItem('plenoro/flags-captureMinFrames', '6');
    });
  }

  async openCamera(): Promise<void> {
    await this.press('middle_button');
    // Without a camera, a sample place is loaded and rendered first.
    await this.find('capture_guidance').waitFor({ timeout: 60_000 });
  }

  /** Records a short walk, names it, and stops at the upload screen. */
  async capture(name: string, place: string): Promise<void> {
    await this.openCamera();
    await this.press('record_button', 'stop_button');
    await this.nameCapture(name, place);
  }

  async nameCapture(name: string, place: string): Promise<void> {
    await this.waitForScreen('NAME_SPACE');
    await this.fill('space_name_input', name);
    await this.page.keyboard.press('Enter');
    await this.waitForScreen('SELECT_POI');
    await this.fill('place_input', place);
    await this.press('place_result');
    await this.waitForScreen('SPACE_UPLOAD');
  }

  /** Waits until the service has processed the user's upload. */
  async waitForProcessing(username: string): Promise<void> {
    const notifications = async () =>
      (await (await this.page.request.get('/inbox/state')).json()).notifications;
    const ready = expect.objectContaining({ topic: 'SPACE_TRAILER_READY', receiver: username });
    await expect.poll(notifications, POLL).toContainEqual(ready);
  }

  /** Goes from the profile to the details of the user's only unpublished space. */
  async openUnpublishedSpace(): Promise<void> {
    await this.page.getByText('PUBLISH', { exact: true }).click();
    await this.waitForScreen('SPACE_EDIT');
  }

  /** Publishes the space whose details are open, and returns to the profile. */
  async publish(): Promise<void> {
    await this.press('preview_publish_button');
    await this.waitForScreen('SPACE_PUBLISH');
    await this.press('publish_button', 'share_close_button');
    await this.waitForScreen('PROFILE');
  }

  /** Leaves AR play, which saves the edits. */
  async leaveAR(): Promise<void> {
    await this.press('close_player_button');
    await this.page.getByText('Exit').click();
    await this.page.getByTestId('ar_play_screen').waitFor({ state: 'detached' });
  }
}
