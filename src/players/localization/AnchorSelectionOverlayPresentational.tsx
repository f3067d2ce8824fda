import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { GradientButtonContainer } from '#/capture/GradientButtonContainer';
import { Touchable } from '#/ui/appKit/Touchable';
import { AnchorPreviewCarousel, statusColors } from './AnchorPreviewCarousel';
import { type AnchorPreview, LocalizationStatus } from './localizationTypes';

const BUTTON_TEXTS: Record<string, string> = {
  PRE_LOCALIZING: 'BEGIN',
  LOCALIZING: 'LOCALIZING...',
  LOCALIZED: 'LOCALIZED',
};

interface Props {
  localizationStatus: LocalizationStatus;
  anchorPreviews: readonly AnchorPreview[];
  selectPreview(preview: AnchorPreview): void;
}

export function AnchorSelectionOverlayPresentational({
  localizationStatus,
  anchorPreviews,
  selectPreview,
}: Props) {
  const [preview, setPreview] = useState<AnchorPreview>();
  const shared = { localizationStatus, disabled: localizationStatus !== LocalizationStatus.PRE_LOCALIZING };
  return (
    <View style={styles.overlay}>
      <View style={styles.above} />
      <View style={styles.carousel}>
        <AnchorPreviewCarousel {...shared} anchorPreviews={anchorPreviews} onSelectPreview={setPreview} />
      </View>
      <View style={styles.buttonRow}>
        <LocalizeButton {...shared} onPress={() => preview && selectPreview(preview)} />
      </View>
      <View style={styles.below} />
    </View>
  );
}

function LocalizeButton(props: {
  localizationStatus: LocalizationStatus;
  onPress(): void;
  disabled: boolean;
}) {
  return (
    <Touchable
      testID="localization_button"
      onPress={props.onPress}
      disabled={props.disabled}
      style={styles.button}
    >
      <GradientButtonContainer
        text={BUTTON_TEXTS[props.localizationStatus] ?? 'UNKNOWN STATE'}
        colors={statusColors(props.localizationStatus)}
        containerStyle={styles.buttonFace}
      />
    </Touchable>
  );
}

const styles = StyleSheet.create({
  overlay: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
  above: { flex: 10, pointerEvents: 'none' },
  carousel: { flex: 8, justifyContent: 'flex-end' },
  buttonRow: { flex: 4, alignItems: 'center', justifyContent: 'center' },
  below: { flex: 1 },
  button: { width: 166, height: 48 },
  buttonFace: { paddingHorizontal: 0 },
});
