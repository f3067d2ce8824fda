import { StyleSheet, View } from 'react-native';
import { MovingFrame } from '#/platform/motion';
import { Colors } from '#/ui/appKit/Colors';
import { PrimaryButton } from '#/ui/appKit/PrimaryButton';
import { Text } from '#/ui/appKit/Text';
import {
  CloseButton,
  SheetHeader,
  SheetTextButton,
  SheetToast,
  SlidingSheet,
  sheetStyles,
  TouchBlocker,
} from '../sheetParts';
import type { InAppRatingState } from './InAppRatingController';

const HEIGHT = 252;

export function InAppRatingPresentational(rating: InAppRatingState) {
  const { inRate } = rating;
  return (
    <MovingFrame style={sheetStyles.overlay}>
      {inRate && <TouchBlocker />}
      <SlidingSheet
        label="Review Plenoro"
        isOpen={inRate}
        onDismiss={rating.close}
        height={HEIGHT}
        raise={24}
        style={styles.sheet}
      >
        <SheetHeader title="Review Plenoro">
          <CloseButton size={10} onPress={rating.close} testID="rate_close_button" />
        </SheetHeader>
        <Text size={14} lineHeight={24} color={Colors.Grey} textAlign="center" style={styles.text}>
          {'Tell us what you think! Love it - submit a review.\nDon’t love it - send us feedback.'}
        </Text>
        <View style={styles.buttons}>
          <SheetTextButton text="Feedback" onPress={rating.goToFeedback} testID="feedback_button" />
          <PrimaryButton
            small
            text="LOVE IT!"
            onPress={rating.goToAppStore}
            testID="rate_button"
            style={{ button: styles.rate }}
          />
        </View>
      </SlidingSheet>
      {rating.rateError && (
        <SheetToast
          message="Cannot load store"
          color={Colors.Pink}
          timeout={1000}
          bottom={HEIGHT - 36}
          onHidden={() => rating.resetErrorState(true)}
        />
      )}
    </MovingFrame>
  );
}

const styles = StyleSheet.create({
  sheet: { bottom: -30 },
  text: { margin: 24 },
  buttons: { flexDirection: 'row', justifyContent: 'space-between', marginHorizontal: 24 },
  rate: { width: 144 },
});
