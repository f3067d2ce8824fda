import { expect } from 'vitest';
import { Store } from '../service/store/Store';
import { test } from './app';
import { User } from './User';

const PHOTO = 'service/places/files/trailers/harbour-boats.jpg';

class ProfileUser extends User {
  async pressText(text: string): Promise<void> {
    await this.page.getByText(text, { exact: true }).last().click();
  }

  /** Presses a button of an alert, and at once what is in its place then. */
  async doubleTapInAlert(alert: string, name: string): Promise<void> {
    const button = this.page.getByRole('alertdialog', { name: alert }).getByRole('button', { name });
    await button.click({ trial: true });
    await button.evaluate((element) => {
      const { x, y, width, height } = element.getBoundingClientRect();
      const [clientX, clientY] = [x + width / 2, y + height / 2];
      const press = () =>
        document
          .elementFromPoint(clientX, clientY)
          ?.dispatchEvent(new MouseEvent('click', { bubbles: true, clientX, clientY }));
      press();
      press();
    });
  }

  async goBackTo(screen: string): Promise<void> {
    await this.page.keyboard.press('Escape');
    await this.waitForScreen(screen);
  }

  /** Presses a button and waits until the transition to its screen has ended. */
  async open(screen: string, id: string): Promise<void> {
    await this.press(id);
    await this.waitForScreen(screen);
  }

  /** Scrolls a list until it shows an element. */
  async scrollTo(list: string, id: string): Promise<void> {
    const isRendered = async () => {
      await this.page.getByTestId(list).evaluate((element) => {
        element.scrollTop += 400;
      });
      return this.page.getByTestId(id).count();
    };
    await expect.poll(isRendered, { timeout: 30_000, interval: 200 }).toBeGreaterThan(0);
    await this.page.getByTestId(id).first().scrollIntoViewIfNeeded();
  }

  /** Chooses a photo in the open "Image Source" sheet, zooms it and accepts the crop. */
  async cropPhoto(): Promise<void> {
    const dialog = this.page.waitForEvent('filechooser');
    await this.pressText('Choose From Library...');
    const chooser = await dialog;
    // Safari deletes an input outside the document while the user is choosing.
    expect(await chooser.element().evaluate((input) => input.isConnected)).toBe(true);
    await chooser.setFiles(PHOTO);
    await this.page.getByTestId('image_cropper').hover();
    await this.page.mouse.wheel(0, -200);
    const uploaded = this.page.waitForResponse('**/assets');
    await this.press('crop_accept_button');
    await uploaded;
  }

  /** The pixel size of the photo on the open profile. */
  async photoSize(): Promise<number[]> {
    const image = this.page.getByTestId('profile_avatar').locator('img');
    return image.evaluate(async (element: HTMLImageElement) => {
      await element.decode();
      return [element.naturalWidth, element.naturalHeight];
    });
  }
}

test('the profile is edited with a cropped photo, and a draft is deleted', async ({
  phone: { page, errors },
}) => {
  const user = new ProfileUser(page);
  await user.logIn();
  await user.open('PROFILE', 'my_user_button');
  const photo = () => page.getByTestId('profile_avatar').locator('img').getAttribute('src');
  const before = await photo();
  expect(errors).toEqual([]);

  await user.open('EDIT_PROFILE', 'edit_profile_button');
  await user.press('change_photo_button');
  await user.cropPhoto();
  await user.fill('username_input', 'harbour_walks');
  await user.press('save_button');
  await user.waitForText('Sorry, that username is taken.');
  await user.fill('username_input', 'lemon_court');
  await user.open('PROFILE', 'save_button');
  await user.waitForText('@lemon_court');
  expect(await photo()).not.toBe(before);
  expect(await user.photoSize()).toEqual([300, 300]);

  const draft = page.getByText('The gate, second try');
  const options = draft.locator('..').getByText('OPTIONS');
  // Going back closes an alert, not the screen below it.
  for (const goBack of [() => page.keyboard.press('Escape'), () => page.goBack()]) {
    await options.click();
    await goBack();
    await page.getByRole('alertdialog').waitFor({ state: 'detached' });
  }
  await options.click();
  const screen = page.getByTestId('screen_PROFILE');
  await screen.evaluate((element) => {
    element.onclick = () => element.setAttribute('data-pressed', '');
  });
  await user.doubleTapInAlert('Options', 'Delete');
  await user.doubleTapInAlert('Delete Confirmation', 'Cancel');
  expect(await screen.getAttribute('data-pressed')).toBeNull();

  await options.click();
  await user.pressText('Delete');
  await user.pressText('Delete');
  await draft.waitFor({ state: 'detached' });
});

test('follower lists paginate and link to profiles, whose tabs keep their scroll position', async ({
  phone: { page, errors },
}) => {
  const user = new ProfileUser(page);
  await user.setFlag('useMultiTabProfile', true);
  await user.logIn('the_slow_walk');
  await user.open('PROFILE', 'my_user_button');
  await user.scrollTo('profile_space_list', 'completed_space_11');
  const offset = () => page.getByTestId('profile_space_list').evaluate((list) => list.scrollTop);
  await user.open('USER_SPACE_FEED', 'completed_space_11');
  await user.goBackTo('PROFILE');
  await expect.poll(offset).toBeGreaterThan(600);

  await user.open('FOLLOWER_SCREEN', 'following_button');
  await page.getByText('@courtyard_notes').click();
  await user.waitForScreen('PROFILE');
  await user.press('follow_toggle_button');
  await user.open('FOLLOWER_SCREEN', 'follower_button');
  await user.waitForText('23 Followers');
  await user.scrollTo('follower_list', 'follow_raw_22');
  expect(errors).toEqual([]);
});

test('a cancelled share keeps the code, and a referral link credits the sign-up', async ({
  phone,
  service,
}) => {
  const { page } = phone;
  const user = new ProfileUser(page);
  await user.logIn();
  await user.open('REFERRAL_INVITATIONS', 'invite_friends_button');
  await user.press('share_code_button');
  await user.pressText('Cancel');
  expect(await page.getByTestId('share_code_button').count()).toBe(2);
  await user.press('share_code_button');
  await user.pressText('Copy');
  await expect.poll(() => page.getByTestId('share_code_button').count()).toBe(1);

  await user.setFlag('enableInviteFriendsV2', true);
  await user.waitForText('/earlyaccess?invite=');
  await user.press('find_contacts_button', 'invite_button_0');
  const draft = await page.getByRole('alertdialog').locator('p').innerText();
  expect(draft).toContain('To: +12025550121');

  const friend = new ProfileUser((await phone.openAnother()).page);
  await friend.beginSignUp(/http\S+/.exec(draft)?.[0]);
  await friend.fill('code_input', await friend.readCode());
  await friend.page.getByLabel('Choose a picture').click();
  await friend.cropPhoto();
  await friend.submitField('name_input', 'Friend');
  await friend.open('PROFILE', 'my_user_button');
  expect(await friend.photoSize()).toEqual([300, 300]);

  const store = new Store(service.dataFolder);
  const referrers = store.all('SELECT r.username FROM users u JOIN users r ON r.id = u.referredBy');
  store.close();
  expect(referrers).toEqual([{ username: 'courtyard_notes' }]);
});

test('every kind of notification opens its target and is marked as read', async ({ phone: { page } }) => {
  const user = new ProfileUser(page);
  await user.logIn();
  await user.open('NOTIFICATIONS', 'notification_button');
  await user.waitFor('unread_indicator');
  for (const [topic, text, screen] of [
    ['SPACE_LIKED', '@the_slow_walk liked Lemon Court', 'SINGLETON_SPACE_FEED'],
    ['SPACE_PUBLISHED', 'published Last light on the quay', 'SINGLETON_SPACE_FEED'],
    ['SPACE_COMMENTED', 'commented: We built the bench', 'SINGLETON_SPACE_FEED'],
    ['COMMENT_MENTION_CREATED', 'in their comment: This belongs', 'SINGLETON_SPACE_FEED'],
    ['USER_FOLLOWED', '@morning_market started following you.', 'PROFILE'],
    ['COMMENT_LIKED', 'liked your comment: It needs a ladder', 'SINGLETON_SPACE_FEED'],
    ['SPACE_TRAILER_READY', 'A new video for The gate, second try is ready!', 'SPACE_EDIT'],
    ['SPACE_READY', 'The gate, second try is ready to be published.', 'SPACE_EDIT'],
    ['REGISTRATION_CODE_CLAIMED', '@lemon_and_tile has joined Plenoro.', 'PROFILE'],
    ['SPACE_REMIXED', 'has created a remix using your space!', 'SINGLETON_SPACE_FEED'],
    ['SPACE_MENTION_CREATED', 'in their caption: A remix of Lemon Court', 'SINGLETON_SPACE_FEED'],
    ['MORE_CODES_REQUEST_ACCEPTED', 'You have received additional access codes.', 'REFERRAL_INVITATIONS'],
  ] as const) {
    const row = page.getByTestId(`notification_${topic}`).first();
    expect((await row.innerText()).replace(/\u00a0\u200b?/g, ' ')).toContain(text);
    await row.click();
    await user.waitForScreen(screen);
    // An open comments drawer consumes the first back press.
    if (topic.includes('COMMENT')) await page.keyboard.press('Escape');
    if (await page.getByTestId('screen_NOTIFICATIONS').isVisible()) await user.waitForScreen('NOTIFICATIONS');
    else await user.goBackTo('NOTIFICATIONS');
  }
  expect(await page.getByTestId('unread_indicator').count()).toBe(0);
  await user.waitForText('failed to process.');
}, 180_000);
