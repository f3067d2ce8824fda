import { ANALYTICS_EVENTS } from '#/core/constants/ANALYTICS_EVENTS';
import { AUTH_SCREENS } from '#/core/constants/accountConstants';
import type { ScreenProps } from '#/core/types/Navigator';
import { Colors } from '#/ui/appKit/Colors';
import { OutlineButton } from '#/ui/appKit/OutlineButton';
import { PrimaryButton } from '#/ui/appKit/PrimaryButton';
import { Text } from '#/ui/appKit/Text';
import { useSession } from '../session/SessionContext';
import { FORWARD } from '../transitions';
import { SignedOutLayout } from '../views/SignedOutLayout';

export function LandingScreen({ navigator }: ScreenProps) {
  const session = useSession();
  const logIn = () => {
    session.logEvent(ANALYTICS_EVENTS.LOGIN_BUTTON);
    navigator.pushScreen({ name: AUTH_SCREENS.LOGIN }, FORWARD);
  };
  return (
    <SignedOutLayout testID="landing_screen">
      <Text compact bold size={40} lineHeight={44} color={Colors.White}>
        Real places,{'\n'}wide open.
      </Text>
      <Text compact size={17} lineHeight={24} color={Colors.White} style={{ marginBottom: 10 }}>
        Capture them in 3D, and meet inside.
      </Text>
      <PrimaryButton largeText text="SIGN UP" testID="signup_button" onPress={session.beginSignUp} />
      <OutlineButton
        testID="login_button"
        color={Colors.White}
        fontSize={14}
        letterSpacing={3}
        lineHeight={20}
        paddingVertical={20}
        onPress={logIn}
      >
        LOG IN
      </OutlineButton>
    </SignedOutLayout>
  );
}
