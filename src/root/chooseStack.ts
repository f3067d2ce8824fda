import type { SessionFlags } from '#/app/contexts/AuthContext';
import { AUTH_SCREENS, SIGNUP_SCREENS } from '#/core/constants/accountConstants';
import type { ScreenDescriptor } from '#/core/types/ScreenDescriptor';

export interface StackChoice {
  stack: 'PLENORO' | 'AUTH' | 'SIGNUP';
  initialScreen?: ScreenDescriptor;
}

export type StackFlags = Pick<
  SessionFlags,
  'isInSignUpFlow' | 'isLoggedIn' | 'isDeleted' | 'userMissingInfo'
> & {
  settings: {
    enableOneScreenSignUp: boolean;
    skipSignupCodeStep: boolean;
    enableOboardingLocalFlag: boolean;
  };
};

function firstScreen(flags: StackFlags, stack: StackChoice['stack']) {
  const { enableOneScreenSignUp, skipSignupCodeStep, enableOboardingLocalFlag } = flags.settings;
  if (stack === 'SIGNUP') {
    if (flags.userMissingInfo) return SIGNUP_SCREENS[enableOneScreenSignUp ? 'USER_INFO' : 'FIRST_NAME'];
    return skipSignupCodeStep ? SIGNUP_SCREENS.BIRTHDAY : undefined;
  }
  if (stack === 'PLENORO') return undefined;
  if (flags.isDeleted) return AUTH_SCREENS.DELETED;
  return enableOboardingLocalFlag ? AUTH_SCREENS.ONBOARDING : undefined;
}

/** Returns the stack to show and its initial screen. */
export function chooseStack(flags: StackFlags): StackChoice {
  const stack = flags.isInSignUpFlow ? 'SIGNUP' : flags.isLoggedIn ? 'PLENORO' : 'AUTH';
  const name = firstScreen(flags, stack);
  return { stack, initialScreen: name ? { name } : undefined };
}
