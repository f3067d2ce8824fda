import { expect, test } from 'vitest';
import type { SessionManager } from '../session/SessionManager';
import { SignUp } from './SignUp';

const ME = {
  firstName: 'First',
  lastName: null,
  username: 'someone',
  profileUrl: null,
  marketingOptIn: true,
};

test.each([
  ['a photo', ME, 'USER_INFO', 'NICKNAME'],
  ['a username', { ...ME, username: null, birthday: '1990-01-01' }, 'USER_INFO', 'LAST_NAME'],
  ['everything else', { ...ME, username: null }, 'BIRTHDAY', 'BIRTHDAY'],
])('a returning user who lacks %s is asked only for that', async (_, me, onOneScreen, onSeveral) => {
  const client = { readQuery: () => ({ me }) };
  const session = { getState: () => ({ isLoggedIn: true, client }) } as unknown as SessionManager;
  const flags = { skipSignupCodeStep: true, enableOneScreenSignUp: true, enableNewUserWelcome: false };
  const signUp = new SignUp(session, flags);
  await signUp.resume();
  expect(signUp.getState().form).toMatchObject({ firstName: 'First', marketingOptIn: true });
  expect(signUp.next()).toBe(onOneScreen);
  signUp.flags = { ...flags, enableOneScreenSignUp: false };
  expect(signUp.next()).toBe(onSeveral);
});
