import type { ScreenProps } from '#/core/types/Navigator';
import { ErrorScreen } from '#/ui/screens/ErrorScreen';

/** Replaces a screen whose capture or space cannot be shown. */
export function UnavailableScreen({ message, navigator }: ScreenProps & { message: string }) {
  const goBack = { id: 'go_back_button', text: 'GO BACK', onPress: () => navigator.popScreen() };
  return <ErrorScreen title={message} buttons={[goBack]} />;
}

export const UnavailableSpace = ({ navigator }: ScreenProps) => (
  <UnavailableScreen message="This space could not be loaded" navigator={navigator} />
);
