import { ActivityIndicator } from 'react-native';
import { BrandBackground } from '#/ui/appKit/BrandBackground';
import { Colors } from '#/ui/appKit/Colors';

/** Stands for the whole app while it is not ready. */
export function LoadingScreen() {
  return (
    <BrandBackground>
      <ActivityIndicator size="large" color={Colors.White} accessibilityLabel="Loading" />
    </BrandBackground>
  );
}
