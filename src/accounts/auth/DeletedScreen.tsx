import { AUTH_SCREENS } from '#/core/constants/accountConstants';
import type { ScreenProps } from '#/core/types/Navigator';
import { Colors } from '#/ui/appKit/Colors';
import { PrimaryButton } from '#/ui/appKit/PrimaryButton';
import { Text } from '#/ui/appKit/Text';
import { SignedOutLayout } from '../views/SignedOutLayout';

export const DeletedScreen = ({ navigator }: ScreenProps) => (
  <SignedOutLayout testID="deleted_screen">
    <Text compact bold size={32} lineHeight={36} color={Colors.White}>
      Your account is deleted
    </Text>
    <Text compact size={17} lineHeight={24} color={Colors.White} style={{ marginBottom: 10 }}>
      Your spaces and everything about you are gone from Plenoro. You are welcome back at any time.
    </Text>
    <PrimaryButton
      largeText
      text="OKAY"
      testID="deleted_okay_button"
      onPress={() => navigator.replaceScreen({ name: AUTH_SCREENS.LANDING })}
    />
  </SignedOutLayout>
);
