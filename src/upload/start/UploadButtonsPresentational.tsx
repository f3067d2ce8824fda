import { Fragment, useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { PrimaryButton } from '#/ui/appKit/PrimaryButton';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';

const STEPS = ['UPLOAD', 'PROCESS', 'PREVIEW'];
const DOTS = Array(9).fill('·').join(' ');

interface Props {
  /** In megabytes; 0 when unknown. */
  uploadSize: number;
  isAnotherUploading: boolean;
  disabled: boolean;
  upload(): void;
  uploadLater(): void;
}

export function UploadButtonsPresentational({ uploadSize, isAnotherUploading, ...props }: Props) {
  const { safeAreaBottomInset } = useContext(DimensionsContext);
  return (
    <View style={[styles.buttons, { paddingBottom: safeAreaBottomInset || 24 }]}>
      <Text size={14} lineHeight={20} color={Colors.Grey} textAlign="center">
        {uploadSize ? `est. ${uploadSize}MB upload · Wifi recommended` : 'Wifi recommended for upload'}
      </Text>
      {isAnotherUploading && (
        <Text size={14} lineHeight={20} color={Colors.Pink} textAlign="center">
          Another upload is in progress, please wait until it is finished before uploading another space.
        </Text>
      )}
      <PrimaryButton
        testID="upload_now_button"
        largeText
        text="UPLOAD NOW"
        disabled={isAnotherUploading || props.disabled}
        onPress={() => props.upload()}
      />
      <Touchable testID="upload_later_button" onPress={() => props.uploadLater()} style={styles.later}>
        <Text bold size={16} color={Colors.Purple}>
          Upload Later
        </Text>
      </Touchable>
      <View style={styles.steps}>
        {STEPS.map((step, index) => {
          const color = index === 0 ? Colors.Purple : Colors.Grey;
          return (
            <Fragment key={step}>
              {index > 0 && (
                <Text size={12} lineHeight={16} color={Colors.Grey} numberOfLines={1} ellipsizeMode="clip">
                  {DOTS}
                </Text>
              )}
              <View style={styles.step}>
                <Text bold size={10} letterSpacing={1} color={color}>
                  {step}
                </Text>
                <View style={[styles.ring, { borderColor: color }]} />
              </View>
            </Fragment>
          );
        })}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  buttons: { marginTop: 'auto', paddingTop: 24, paddingHorizontal: 24, gap: 12 },
  later: { height: 44, alignItems: 'center', justifyContent: 'center' },
  steps: { flexDirection: 'row', alignItems: 'flex-end', justifyContent: 'center', marginTop: 8 },
  step: { alignItems: 'center', gap: 8 },
  ring: { width: 16, height: 16, borderRadius: 8, borderWidth: 3 },
});
