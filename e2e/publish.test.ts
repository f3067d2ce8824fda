import { expect } from 'vitest';
import { test } from './app';
import { User } from './User';

const PATIENTLY = { timeout: 30_000 };

class Creator extends User {
  /** Records a short walk through a sample place, names it, and stops at the upload screen. */
  async captures(name: string, place: string): Promise<void> {
    await this.page.addInitScript(() => {
      localStorage.setItem('plenoro/ar.camera', 'off');
      localStorage.setItem('plenoro/flags-captureMinFrames', '6');
    });
    // The prompt would cover the profile after the upload.
    await this.setsFlag('enableFTUENotifPrompt', false);
    await this.logsIn('harbour_walks');
    await this.presses('middle_button');
    await this.sees('capture_guidance');
    await this.presses('record_button', 'stop_button');
    await this.arrivesAt('NAME_SPACE');
    await this.types('space_name_input', name);
    await this.page.keyboard.press('Enter');
    await this.arrivesAt('SELECT_POI');
    await this.types('place_input', place);
    await this.presses('place_result');
    await this.arrivesAt('SPACE_UPLOAD');
  }

  async reloadsToProfile(): Promise<void> {
    await this.page.reload();
    await this.presses('my_user_button');
    await this.arrivesAt('PROFILE');
  }

  /** Waits until the service has processed the upload. No screen polls for that. */
  async awaitsProcessing(): Promise<void> {
    const notifications = async () =>
      (await (await this.page.request.get('/inbox/state')).json()).notifications;
    const ready = expect.objectContaining({ topic: 'SPACE_TRAILER_READY', receiver: 'harbour_walks' });
    await expect.poll(notifications, PATIENTLY).toContainEqual(ready);
  }
}

test('a capture is named, placed, uploaded, edited and published, and another user finds it', async ({
  phone,
}) => {
  const { page } = phone;
  const user = new Creator(page);
  await user.captures('Back yard', 'Garden gate');
  await user.presses('upload_now_button');
  await user.reads('Uploaded');
  await user.arrivesAt('PROFILE');

  await user.awaitsProcessing();
  await user.reloadsToProfile();
  await page.getByText('PUBLISH', { exact: true }).click();
  await user.arrivesAt('SPACE_EDIT');
  await user.types('space_title_input', 'Our back yard');
  await user.presses('edit_caption');
  await user.types('caption_input', 'First try.');
  await user.presses('right_header_button');
  await page.getByTestId('caption_editor').waitFor({ state: 'detached' });
  await user.presses('preview_publish_button');
  await user.arrivesAt('SPACE_PUBLISH');
  await user.presses('publish_button', 'share_close_button');
  await user.arrivesAt('PROFILE');
  expect(phone.errors).toEqual([]);

  const visitor = new User((await phone.another()).page);
  await visitor.logsIn('window_seat');
  await visitor.presses('newest_feed_button');
  expect(await visitor.page.getByTestId('newest_space_feed_space_name_0').innerText()).toBe('Our back yard');
  await visitor.reads('First try.');
  await visitor.reads('Garden gate');
});

test('a failed upload survives a reload and is retried from the profile', async ({ phone: { page } }) => {
  const user = new Creator(page);
  const setFailing = (failUploads: boolean) =>
    page.request.post('/inbox/switches', { data: { failUploads } });
  await user.captures('Second try', 'Garden gate');
  await setFailing(true);
  await user.presses('upload_now_button');
  await user.sees('upload_error');

  await setFailing(false);
  await user.reloadsToProfile();
  await page.getByText('UPLOAD', { exact: true }).click();
  await user.arrivesAt('SPACE_UPLOAD');
  await user.reads('Second try');
  await page.getByTestId('upload_now_button').dblclick();
  await user.arrivesAt('PROFILE');
  await user.awaitsProcessing();

  await user.reloadsToProfile();
  await page.getByText('PUBLISH', { exact: true }).waitFor();
  expect(await page.getByText('Second try').count()).toBe(1);
});
