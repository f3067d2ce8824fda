import { NavigatorBuilder } from '#/app/navigation/NavigatorBuilder';
import { GenericWebViewScreenComponent } from '#/app/webview/GenericWebViewScreenComponent';
import { DeletedScreen } from './auth/DeletedScreen';
import { LandingScreen } from './auth/LandingScreen';
import { LogInScreen } from './auth/LogInScreen';
import { OnboardingScreen } from './auth/OnboardingScreen';
import { AUTH_SCREENS } from './constants';

const builder = new NavigatorBuilder();
builder.setComponent({ name: AUTH_SCREENS.LANDING }, LandingScreen);
builder.setComponent({ name: AUTH_SCREENS.LOGIN }, LogInScreen);
builder.setComponent({ name: AUTH_SCREENS.DELETED }, DeletedScreen);
builder.setComponent({ name: AUTH_SCREENS.ONBOARDING }, OnboardingScreen);
builder.setComponent(
  { name: 'GENERIC_WEB_VIEW', testID: '', analyticsID: '', url: '' },
  GenericWebViewScreenComponent,
);

const landing = { name: AUTH_SCREENS.LANDING };

/** The stack of people who are signed out. */
export const AuthNavigator = builder.build({ initialScreen: landing, defaultScreen: landing });
