import { expect, test } from 'vitest';
import { chooseStack, type StackFlags } from './chooseStack';

const settings = { enableOneScreenSignUp: true, skipSignupCodeStep: true, enableOboardingLocalFlag: true };
const signedOut = {
  isInSignUpFlow: false,
  isLoggedIn: false,
  isDeleted: false,
  userMissingInfo: false,
  settings,
};
const with_ = (changes: Partial<typeof settings>) => ({ settings: { ...settings, ...changes } });
const unfinished = { isLoggedIn: true, isInSignUpFlow: true, userMissingInfo: true };

test.each<[string, Partial<StackFlags>, stack: string, screen: string | undefined]>([
  ['signed out', {}, 'AUTH', 'ONBOARDING'],
  ['signed out, without onboarding', with_({ enableOboardingLocalFlag: false }), 'AUTH', undefined],
  ['account just deleted', { isDeleted: true }, 'AUTH', 'DELETED'],
  ['signed in', { isLoggedIn: true }, 'PLENORO', undefined],
  ['signing up', { isInSignUpFlow: true }, 'SIGNUP', 'BIRTHDAY'],
  [
    'signing up by invitation',
    { isInSignUpFlow: true, ...with_({ skipSignupCodeStep: false }) },
    'SIGNUP',
    undefined,
  ],
  ['signed in without a username', unfinished, 'SIGNUP', 'USER_INFO'],
  [
    'signed in without a username, one screen per name',
    { ...unfinished, ...with_({ enableOneScreenSignUp: false }) },
    'SIGNUP',
    'FIRST_NAME',
  ],
])('%s', (_, flags, stack, name) => {
  expect(chooseStack({ ...signedOut, ...flags })).toEqual({ stack, initialScreen: name && { name } });
});
