import { expect } from 'vitest';
import { test } from './app';
import { BIRTHDAY, User } from './User';

const LOG_OUT = ['my_user_button', 'go_to_settings_btn', 'logout_button'];

const wrong = (code: string) => code.replace(/^./, (digit) => String((Number(digit) + 1) % 10));

test('sign up with restarts in between, log out, log in and delete the account', async ({
  phone: { page },
}) => {
  const user = new User(page);
  await user.beginsSignUp();
  await user.sees('code_screen');
  await page.reload();
  // A pasted code is submitted automatically.
  await user.types('code_input', `Your code is ${await user.readsInbox()}`);
  await user.sees('user_info_screen');
  await page.reload();
  await user.types('name_input', 'Newcomer');
  await page.keyboard.press('Escape');
  await user.sees('birthday_screen');
  await user.presses('next_button');
  await user.answers('name_input', 'Newcomer');
  await user.sees('screen_SPACE_FEED');
  await page.reload();
  await user.sees('screen_SPACE_FEED');

  // Tokens and the generated password are never stored in plain text.
  const kept = await page.evaluate(() => JSON.stringify({ ...localStorage, url: location.href }));
  expect(kept).not.toMatch(/eyJ|password/i);

  await user.presses(...LOG_OUT, 'get_started_button', 'login_button');
  await user.givesEmail();
  await user.sees('code_screen');
  // The app may restart while the user looks up the code.
  await page.reload();
  await user.types('code_input', await user.readsInbox());
  await user.sees('screen_SPACE_FEED');

  await user.presses('my_user_button', 'go_to_settings_btn', 'delete_account_button');
  await page.getByText('Other', { exact: true }).click();
  await user.presses('next_button', 'confirm_delete_button', 'deleted_okay_button', 'login_button');
  await user.givesEmail();
  await user.reads('Email is not associated with an account');
});

test('each sign-up error says what is wrong and offers a next step', async ({ phone }) => {
  const { page } = phone;
  const user = new User(page);
  await page.goto('/');
  await user.presses('get_started_button', 'signup_button');
  for (const [birthday, refusal] of [
    ['02301990', 'no such day'],
    [`0101${new Date().getFullYear() - 5}`, 'at least 13 years old'],
  ] as const) {
    await user.answers('birthday_input', birthday);
    await user.reads(refusal);
  }
  await user.answers('birthday_input', BIRTHDAY);

  await user.givesEmail('no@address');
  await user.reads('Please enter a valid email address.');
  await page.context().setOffline(true);
  await user.givesEmail();
  await user.reads('No internet connection');
  await page.context().setOffline(false);
  await user.presses('next_button');

  const code = await user.readsInbox();
  for (const refusal of [...Array(5).fill('Invalid confirmation code'), 'Too many invalid code attempts']) {
    await user.types('code_input', wrong(code));
    await user.reads(refusal);
    await user.types('code_input', '');
  }
  await user.presses('way_on');
  await user.reads('Your code is on its way');
  await user.types('code_input', await user.readsInbox());
  await user.types('name_input', 'Newcomer');
  await user.answers('username_input', 'newcomer');
  await user.sees('screen_SPACE_FEED');

  const { page: second } = await phone.another();
  const friend = new User(second, 'friend@example.com');
  await friend.signsUp('newcomer');
  await friend.reads('Somebody already is @newcomer');
  await friend.answers('username_input', 'friend');
  await friend.sees('screen_SPACE_FEED');

  // A user who already has an account is offered the login.
  const { page: third } = await phone.another();
  const forgetful = new User(third);
  await forgetful.beginsSignUp();
  await forgetful.reads('This account already exists.');
  await forgetful.presses('way_on');
  await forgetful.types('code_input', await forgetful.readsInbox());
  await forgetful.sees('screen_SPACE_FEED');
});

test('an unknown user is offered the sign-up, and login codes expire', async ({ phone }) => {
  const user = new User(phone.page);
  await phone.page.goto('/');
  await user.presses('get_started_button', 'login_button');
  await user.givesEmail();
  await user.reads('Email is not associated with an account');
  await user.presses('way_on');
  await user.answers('birthday_input', BIRTHDAY);
  await user.sees('email_input');
  await user.presses('next_button');
  await user.types('code_input', await user.readsInbox());
  await user.answers('name_input', 'Newcomer');

  await user.presses(...LOG_OUT, 'get_started_button', 'login_button');
  await user.givesEmail();
  const code = await user.readsInbox();
  for (const refusal of ['Invalid', 'Invalid', 'Too many invalid code attempts']) {
    await user.types('code_input', wrong(code));
    await user.reads(refusal);
    await user.types('code_input', '');
  }
  await user.presses('way_on');
  await user.reads('Your code is on its way');
  await user.types('code_input', await user.readsInbox());
  await user.sees('screen_SPACE_FEED');
});
