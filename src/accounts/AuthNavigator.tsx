import { useContext, useEffect, useRef, useState } from 'react';
import { NetworkStateContext } from '#/app/contexts/NetworkStateContext';
import { NavigatorBuilder } from '#/app/navigation/NavigatorBuilder';
import { GenericWebViewScreenComponent } from '#/app/webview/GenericWebViewScreenComponent';
import { AUTH_SCREENS } from '#/core/constants/accountConstants';
import type { ScreenDescriptor } from '#/core/types/ScreenDescriptor';
import { DeletedScreen } from './auth/DeletedScreen';
import { LandingScreen } from './auth/LandingScreen';
import { LogInScreen } from './auth/LogInScreen';
import { OnboardingScreen } from './auth/OnboardingScreen';
import { useSession } from './session/SessionContext';

const builder = new NavigatorBuilder();
builder.setComponent({ name: AUTH_SCREENS.LANDING }, LandingScreen);
builder.setComponent({ name: AUTH_SCREENS.LOGIN, codeSentTo: undefined }, LogInScreen);
builder.setComponent({ name: AUTH_SCREENS.DELETED }, DeletedScreen);
builder.setComponent({ name: AUTH_SCREENS.ONBOARDING }, OnboardingScreen);
builder.setComponent(
  { name: 'GENERIC_WEB_VIEW', testID: '', analyticsID: '', url: '' },
  GenericWebViewScreenComponent,
);

const landing = { name: AUTH_SCREENS.LANDING };
const Screens = builder.build({ initialScreen: landing, defaultScreen: landing });

/**
 * The stack for signed-out users. It resumes a pending login code, and skips the carousel after a cancelled sign-up.
 */
export function AuthNavigator({ initialScreen }: { initialScreen?: ScreenDescriptor }) {
  const { hasLeftSignUp, codeSentTo } = useSession();
  const [firstScreen] = useState(() => {
    if (codeSentTo) return { name: AUTH_SCREENS.LOGIN, codeSentTo };
    return hasLeftSignUp && initialScreen?.name === AUTH_SCREENS.ONBOARDING ? landing : initialScreen;
  });
  // Another tab may have logged the user out in offline mode, which only signed-in users can leave.
  const network = useRef(useContext(NetworkStateContext));
  useEffect(() => network.current.goOnline(), []);
  return <Screens initialScreen={firstScreen} />;
}
