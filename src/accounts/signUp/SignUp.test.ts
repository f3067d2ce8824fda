import { expect, test } from 'vitest';
import type { SessionManager } from '../session/SessionManager';
import { SignUp } from './SignUp';

const ME = {
  birthday: '1990-01-01',
  firstName: 'First',
  lastName: 'Last',
  username: 'someone',
  profileUrl: null,
  marketingOptIn: true,
};

test.each([
  ['nothing but a photo', ME, 'USER_INFO', 'NICKNAME'],
  ['a last name', { ...ME, lastName: null }, 'USER_INFO', 'LAST_NAME'],
  ['a birthday', { ...ME, birthday: null }, 'BIRTHDAY', 'BIRTHDAY'],
])('a returning user who lacks %s is asked only for that', async (_, me, onOneScreen, onSeveral) => {
  const client = { readQuery: () => ({ me }) };
  const session = { getState: () => ({ isLoggedIn: true, client }) } as unknown as SessionManager;
  const flags = { skipSignupCodeStep: true, enableOneScreenSignUp: true, enableNewUserWelcome: false };
  const signUp = new SignUp(session, flags);
  await signUp.resume();
  expect(signUp.getState().form).toMatchObject({ username: 'someone', marketingOptIn: true });
  expect(signUp.next()).toBe(onOneScreen);
  signUp.flags = { ...flags, enableOneScreenSignUp: false };
  expect(signUp.next()).toBe(onSeveral);
});
