import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './app';

const EMAIL = 'newcomer@example.com';
const BIRTHDAY = '01011990';

const wrong = (code: string) => code.replace(/^./, (digit) => String((Number(digit) + 1) % 10));

/** Somebody in front of a phone. */
class Person {
  constructor(
    readonly page: Page,
    readonly email = EMAIL,
  ) {}

  /** While a screen moves in, the one below is still there. */
  private find = (id: string) => this.page.getByTestId(id).last();

  sees = (id: string) => this.find(id).waitFor();
  reads = (text: string) => this.page.getByText(text).last().waitFor();
  types = (id: string, text: string) => this.find(id).fill(text);

  async presses(...ids: string[]): Promise<void> {
    for (const id of ids) await this.find(id).click();
  }

  async answers(id: string, text: string): Promise<void> {
    await this.types(id, text);
    await this.presses('next_button');
  }

  async givesEmail(email = this.email): Promise<void> {
    await this.find('phone_input').or(this.find('email_input')).waitFor();
    if (!(await this.find('email_input').isVisible())) {
      await this.page.getByText('Email', { exact: true }).click();
    }
    await this.answers('email_input', email);
  }

  /** The newest code that was sent to them. */
  async readsInbox(): Promise<string> {
    await this.sees('code_screen');
    const reply = await this.page.request.get('/inbox/state');
    const { codes }: { codes: Array<{ sentTo: string; code: string }> } = await reply.json();
    return codes.find(({ sentTo }) => sentTo === this.email)?.code ?? '';
  }

  async beginsSignUp(): Promise<void> {
    await this.page.goto('/');
    await this.presses('get_started_button', 'signup_button');
    await this.answers('birthday_input', BIRTHDAY);
    await this.givesEmail();
  }

  async signsUp(username: string): Promise<void> {
    await this.beginsSignUp();
    await this.types('code_input', await this.readsInbox());
    await this.types('name_input', 'Newcomer');
    await this.answers('username_input', username);
  }
}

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
  await person.answers('name_input', 'Newcomer');
  await person.sees('screen_SPACE_FEED');
  await page.reload();
  await person.sees('screen_SPACE_FEED');

  // Tokens and the password that the app made are never kept in the clear.
  const kept = await page.evaluate(() => JSON.stringify({ ...localStorage, url: location.href }));
  expect(kept).not.toMatch(/eyJ|password/i);

  await person.presses('to_SETTINGS', 'logout_button', 'get_started_button', 'login_button');
  await person.givesEmail();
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
