/*
 * Keeps all the sheet's state in the page: one flag opens the sheet, the other puts it in its
 * error state. Closing and going to feedback both just hide it, while going to the store sets the
 * error.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { InAppRatingPresentational } from '#/feeds/prompts/InAppRatingPresentational';
import { Colors } from '#/ui/appKit/Colors';
import { PrimaryButton } from '#/ui/appKit/PrimaryButton';

/** The rating sheet, which the app shows only on Android. A browser has no store, so "LOVE IT!" fails. */
export default function RatingPage() {
  const [inRate, setInRate] = useState(true);
  // Closing leaves this flag alone, so a sheet that failed reopens with its error unless it has
  // called resetErrorState.
  const [rateError, setRateError] = useState(false);
  const close = () => setInRate(false);
  return (
    <View style={styles.page}>
      <PrimaryButton text="SHOW THE SHEET" onPress={() => setInRate(true)} />
      <InAppRatingPresentational
        inRate={inRate}
        rateError={rateError}
        close={close}
        goToFeedback={close}
        goToAppStore={() => setRateError(true)}
        resetErrorState={() => setRateError(false)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, justifyContent: 'center', padding: 48, backgroundColor: Colors.Black },
});
