import { useContext, useEffect, useState } from 'react';
import { View } from 'react-native';
import { NavigatorBuilder } from '#/app/navigation/NavigatorBuilder';
import { SIGNUP_SCREENS } from '#/core/constants/accountConstants';
import { FlagsContext } from '#/core/flags/FlagsContext';
import type { ScreenDescriptor } from '#/core/types/ScreenDescriptor';
import { Colors } from '#/ui/appKit/Colors';
import { useSession } from './session/SessionContext';
import { BirthdayScreen } from './signUp/BirthdayScreen';
import { CodeScreen } from './signUp/CodeScreen';
import { FirstNameScreen, LastNameScreen, NicknameScreen } from './signUp/NameScreens';
import { PhoneEmailScreen } from './signUp/PhoneEmailScreen';
import { SignUp, type SignUpScreen } from './signUp/SignUp';
import { SignUpForm } from './signUp/SignUpForm';
import { UserInfoScreen } from './signUp/UserInfoScreen';
import { WhitelistScreen } from './signUp/WhitelistScreen';

const builder = new NavigatorBuilder();
for (const [name, component] of [
  [SIGNUP_SCREENS.WHITELIST, WhitelistScreen],
  [SIGNUP_SCREENS.BIRTHDAY, BirthdayScreen],
  [SIGNUP_SCREENS.PHONE_EMAIL, PhoneEmailScreen],
  [SIGNUP_SCREENS.CODE, CodeScreen],
  [SIGNUP_SCREENS.FIRST_NAME, FirstNameScreen],
  [SIGNUP_SCREENS.LAST_NAME, LastNameScreen],
  [SIGNUP_SCREENS.NICKNAME, NicknameScreen],
  [SIGNUP_SCREENS.USER_INFO, UserInfoScreen],
] as const) {
  builder.setComponent({ name }, component);
}

const firstScreen = { name: SIGNUP_SCREENS.BIRTHDAY };
const Screens = builder.build({ initialScreen: firstScreen, defaultScreen: firstScreen });

/** The sign-up stack. Starts at the first incomplete step, so a resumed sign-up neither skips nor repeats one. */
export function SignUpNavigator() {
  const session = useSession();
  const { manager } = useContext(FlagsContext);
  const [signUp] = useState(() => new SignUp(session, manager.getValues));

  const [initialScreen, setInitialScreen] = useState<{ name: SignUpScreen }>();
  useEffect(() => {
    signUp.resume().then(() => setInitialScreen({ name: signUp.next() }));
  }, [signUp]);

  return (
    <View style={{ flex: 1, backgroundColor: Colors.White }}>
      {initialScreen && (
        <SignUpForm signUp={signUp}>
          <Screens initialScreen={initialScreen as ScreenDescriptor} />
        </SignUpForm>
      )}
    </View>
  );
}
