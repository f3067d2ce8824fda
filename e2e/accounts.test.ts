import { expect } from 'vitest';
import { test } from './app';
import { BIRTHDAY, Person } from './Person';

const wrong = (code: string) => code.replace(/^./, (digit) => String((Number(digit) + 1) % 10));

test('from nothing to the main stack, with restarts in between; out, in again, and gone', async ({
  phone: { page },
}) => {
  const person = new Person(page);
  await person.beginsSignUp();
  await person.sees('code_screen');
  await page.reload();
  // Pasted as it came, it sends itself.
  await person.types('code_input', `Your code is ${await person.readsInbox()}`);
  await person.sees('user_info_screen');
  await page.reload();
  await person.types('name_input', 'Newcomer');
  await page.keyboard.press('Escape');
  await person.sees('birthday_screen');
  await person.presses('next_button');
  await person.answers('name_input', 'Newcomer');
  await person.sees('screen_SPACE_FEED');
  await page.reload();
  await person.sees('screen_SPACE_FEED');

  // Tokens and the password that the app made are never kept in the clear.
  const kept = await page.evaluate(() => JSON.stringify({ ...localStorage, url: location.href }));
  expect(kept).not.toMatch(/eyJ|password/i);

  await person.presses('to_SETTINGS', 'logout_button', 'get_started_button', 'login_button');
  await person.givesEmail();
  await person.sees('code_screen');
  // Whoever looks for the code elsewhere may find the app started anew.
  await page.reload();
  await person.types('code_input', await person.readsInbox());
  await person.sees('screen_SPACE_FEED');

  await person.presses('to_SETTINGS', 'delete_account_button', 'deleted_okay_button', 'login_button');
  await person.givesEmail();
  await person.reads('Email is not associated with an account');
});

test('signing up, every refusal says what is wrong and leads on', async ({ phone }) => {
  const { page } = phone;
  const person = new Person(page);
  await page.goto('/');
  await person.presses('get_started_button', 'signup_button');
  for (const [birthday, refusal] of [
    ['02301990', 'no such day'],
    [`0101${new Date().getFullYear() - 5}`, 'at least 13 years old'],
  ] as const) {
    await person.answers('birthday_input', birthday);
    await person.reads(refusal);
  }
  await person.answers('birthday_input', BIRTHDAY);

  await person.givesEmail('no@address');
  await person.reads('Please enter a valid email address.');
  await page.context().setOffline(true);
  await person.givesEmail();
  await person.reads('No internet connection');
  await page.context().setOffline(false);
  await person.presses('next_button');

  const code = await person.readsInbox();
  for (const refusal of [...Array(5).fill('Invalid confirmation code'), 'Too many invalid code attempts']) {
    await person.types('code_input', wrong(code));
    await person.reads(refusal);
    await person.types('code_input', '');
  }
  await person.presses('way_on');
  await person.reads('Your code is on its way');
  await person.types('code_input', await person.readsInbox());
  await person.types('name_input', 'Newcomer');
  await person.answers('username_input', 'newcomer');
  await person.sees('screen_SPACE_FEED');

  const { page: second } = await phone.another();
  const friend = new Person(second, 'friend@example.com');
  await friend.signsUp('newcomer');
  await friend.reads('Somebody already is @newcomer');
  await friend.answers('username_input', 'friend');
  await friend.sees('screen_SPACE_FEED');

  // Who has an account already goes on to it from here.
  const { page: third } = await phone.another();
  const forgetful = new Person(third);
  await forgetful.beginsSignUp();
  await forgetful.reads('This account already exists.');
  await forgetful.presses('way_on');
  await forgetful.types('code_input', await forgetful.readsInbox());
  await forgetful.sees('screen_SPACE_FEED');
});

test('logging in, someone unknown goes on to sign up, and codes do not last for ever', async ({ phone }) => {
  const person = new Person(phone.page);
  await phone.page.goto('/');
  await person.presses('get_started_button', 'login_button');
  await person.givesEmail();
  await person.reads('Email is not associated with an account');
  await person.presses('way_on');
  await person.answers('birthday_input', BIRTHDAY);
  await person.sees('email_input');
  await person.presses('next_button');
  await person.types('code_input', await person.readsInbox());
  await person.answers('name_input', 'Newcomer');

  await person.presses('to_SETTINGS', 'logout_button', 'get_started_button', 'login_button');
  await person.givesEmail();
  const code = await person.readsInbox();
  for (const refusal of ['Invalid', 'Invalid', 'Too many invalid code attempts']) {
    await person.types('code_input', wrong(code));
    await person.reads(refusal);
    await person.types('code_input', '');
  }
  await person.presses('way_on');
  await person.reads('Your code is on its way');
  await person.types('code_input', await person.readsInbox());
  await person.sees('screen_SPACE_FEED');
});
