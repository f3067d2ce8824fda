import { StyleSheet, View } from 'react-native';
import { MovingFrame, MovingView } from '#/platform/motion';
import { Colors } from '#/ui/appKit/Colors';
import { PrimaryButton } from '#/ui/appKit/PrimaryButton';
import { Squircle } from '#/ui/appKit/Squircle';
import { Text } from '#/ui/appKit/Text';
import { DialogView } from '#/ui/DialogView';
import {
  CloseButton,
  SHEET_EASING,
  SheetHeader,
  SheetTextButton,
  SheetToast,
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
      <MovingView
        property="translateY"
        expanded={inRate}
        valueExpanded={-24}
        valueCollapsed={HEIGHT}
        duration={300}
        easing={SHEET_EASING}
        style={styles.sheet}
      >
        <Squircle topLarge style={sheetStyles.panel}>
          {inRate && (
            <DialogView label="Review Plenoro" onDismiss={rating.close} style={sheetStyles.panel}>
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
            </DialogView>
          )}
        </Squircle>
      </MovingView>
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
  sheet: { position: 'absolute', left: 0, right: 0, bottom: -30, height: HEIGHT },
  text: { margin: 24 },
  buttons: { flexDirection: 'row', justifyContent: 'space-between', marginHorizontal: 24 },
  rate: { width: 144 },
});
