import { ActivityIndicator } from 'react-native';
import { BrandBackground } from '#/ui/appKit/BrandBackground';
import { Colors } from '#/ui/appKit/Colors';

/** Full-screen placeholder shown until the app is ready. */
export function LoadingScreen() {
  return (
    <BrandBackground>
      <ActivityIndicator size="large" color={Colors.White} accessibilityLabel="Loading" />
    </BrandBackground>
  );
}
