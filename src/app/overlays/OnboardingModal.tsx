import { useContext } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import type { Analytics } from '#/core/types/Analytics';
import { BrandBackground } from '#/ui/appKit/BrandBackground';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { PrimaryButton } from '#/ui/appKit/PrimaryButton';
import { Text } from '#/ui/appKit/Text';
import { DialogView } from '#/ui/DialogView';
import { Delayed } from '#/ui/screens/Delayed';
import { FullLogo } from '#/ui/screens/Logo';
import { OnboardingModalController } from './OnboardingModalController';

function Welcome({ onStart, bottom }: { onStart: () => void; bottom: number }) {
  return (
    <DialogView label="Welcome" style={[styles.fill, styles.white]}>
      <BrandBackground>
        <FullLogo size={56} />
      </BrandBackground>
      <View style={[styles.below, { paddingBottom: bottom + 32 }]}>
        <Text bold size={28} lineHeight={34} color={Colors.Black}>
          Welcome!
        </Text>
        <Text size={16} lineHeight={24} color={Colors.Grey} textAlign="center">
          Plenoro is the best place to capture, edit and explore reality together.
        </Text>
        <PrimaryButton
          text="GET STARTED"
          testID="get_started"
          onPress={onStart}
          style={{ button: styles.button }}
        />
      </View>
    </DialogView>
  );
}

interface Props {
  analytics: Pick<Analytics, 'logEvent'>;
  /** The signed-out carousel has already welcomed the user. */
  enableCarouselOboarding: boolean;
}

/** The welcome modal of a new install. */
export function OnboardingModal({ analytics, enableCarouselOboarding }: Props) {
  const { width, height, fontScale, safeAreaBottomInset } = useContext(DimensionsContext);
  if (enableCarouselOboarding) return null;
  return (
    <OnboardingModalController analytics={analytics} width={width} height={height} fontScale={fontScale}>
      {({ isOpen, hideModal }) => {
        if (isOpen) return <Welcome onStart={hideModal} bottom={safeAreaBottomInset} />;
        return (
          isOpen === undefined && (
            <View style={[styles.fill, styles.loading]}>
              <Delayed>
                <ActivityIndicator size="large" color={Colors.White} accessibilityLabel="Loading" />
              </Delayed>
            </View>
          )
        );
      }}
    </OnboardingModalController>
  );
}

const styles = StyleSheet.create({
  fill: StyleSheet.absoluteFill,
  white: { backgroundColor: Colors.White },
  loading: { backgroundColor: Colors.BlackTrue, justifyContent: 'center' },
  below: { alignItems: 'center', gap: 16, paddingHorizontal: 36, paddingTop: 36 },
  button: { alignSelf: 'stretch', marginTop: 16 },
});
