import { expect } from 'vitest';
import { test } from './app';
import { User } from './User';

const POLL = { timeout: 30_000 };

class Creator extends User {
  /** Records a short walk through a sample place, names it, and stops at the upload screen. */
  async capture(name: string, place: string): Promise<void> {
    await this.page.addInitScript(() => {
      localStorage.setItem('plenoro/ar.camera', 'off');
      localStorage.setItem('plenoro/flags-captureMinFrames', '6');
    });
    // The prompt would cover the profile after the upload.
    await this.setFlag('enableFTUENotifPrompt', false);
    await this.logIn('harbour_walks');
    await this.press('middle_button');
    await this.waitFor('capture_guidance');
    await this.press('record_button', 'stop_button');
    await this.waitForScreen('NAME_SPACE');
    await this.fill('space_name_input', name);
    await this.page.keyboard.press('Enter');
    await this.waitForScreen('SELECT_POI');
    await this.fill('place_input', place);
    await this.press('place_result');
    await this.waitForScreen('SPACE_UPLOAD');
  }

  async reloadToProfile(): Promise<void> {
    await this.page.reload();
    await this.press('my_user_button');
    await this.waitForScreen('PROFILE');
  }

  /** Waits until the service has processed the upload. No screen polls for that. */
  async waitForProcessing(): Promise<void> {
    const notifications = async () =>
      (await (await this.page.request.get('/inbox/state')).json()).notifications;
    const ready = expect.objectContaining({ topic: 'SPACE_TRAILER_READY', receiver: 'harbour_walks' });
    await expect.poll(notifications, POLL).toContainEqual(ready);
  }
}

test('a capture is named, placed, uploaded, edited and published, and another user finds it', async ({
  phone,
}) => {
  const { page } = phone;
  const user = new Creator(page);
  await user.capture('Back yard', 'Garden gate');
  await user.press('upload_now_button');
  await user.waitForText('Uploaded');
  await user.waitForScreen('PROFILE');

  await user.waitForProcessing();
  await user.reloadToProfile();
  await page.getByText('PUBLISH', { exact: true }).click();
  await user.waitForScreen('SPACE_EDIT');
  await user.fill('space_title_input', 'Our back yard');
  await user.press('edit_caption');
  await user.fill('caption_input', 'First try.');
  await user.press('right_header_button');
  await page.getByTestId('caption_editor').waitFor({ state: 'detached' });
  await user.press('preview_publish_button');
  await user.waitForScreen('SPACE_PUBLISH');
  await user.press('publish_button', 'share_close_button');
  await user.waitForScreen('PROFILE');
  expect(phone.errors).toEqual([]);

  const visitor = new User((await phone.openAnother()).page);
  await visitor.logIn('window_seat');
  await visitor.press('newest_feed_button');
  expect(await visitor.page.getByTestId('newest_space_feed_space_name_0').innerText()).toBe('Our back yard');
  await visitor.waitForText('First try.');
  await visitor.waitForText('Garden gate');
});

test('a failed upload survives a reload and is retried from the profile', async ({ phone: { page } }) => {
  const user = new Creator(page);
  const setFailing = (failUploads: boolean) =>
    page.request.post('/inbox/switches', { data: { failUploads } });
  await user.capture('Second try', 'Garden gate');
  await setFailing(true);
  await user.press('upload_now_button');
  await user.waitFor('upload_error');

  await setFailing(false);
  await user.reloadToProfile();
  await page.getByText('UPLOAD', { exact: true }).click();
  await user.waitForScreen('SPACE_UPLOAD');
  await user.waitForText('Second try');
  await page.getByTestId('upload_now_button').dblclick();
  await user.waitForScreen('PROFILE');
  await user.waitForProcessing();

  await user.reloadToProfile();
  await page.getByText('PUBLISH', { exact: true }).waitFor();
  expect(await page.getByText('Second try').count()).toBe(1);
});
