import { useContext, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ARContext } from '#/app/contexts/ARContext';
import { ARInputs, type InputEmitter } from '#/runtime';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { Text } from '#/ui/appKit/Text';
import { type CaptureExperience, captureHints } from './captureHints';
import { guidanceFor } from './guidanceFor';

interface Props {
  inputs: InputEmitter;
  minFrames: number;
}

/** Shows a one-line hint for the next step of a capture. */
export function Guidance({ inputs, minFrames }: Props) {
  const { safeAreaTopInset } = useContext(DimensionsContext);
  const { sessionState, mappingState } = useContext(ARContext);
  const [experience, setExperience] = useState<CaptureExperience>({
    isGuided: false,
    knowsExtraScanning: true,
  });
  const [isInterrupted, setInterrupted] = useState(false);

  useEffect(() => {
    // If the read fails, the user is treated as experienced.
    captureHints.read().then(setExperience, () => {});
    const interrupt = inputs.on(ARInputs.SESSION_INTERRUPTED, () => setInterrupted(true));
    const resume = inputs.on(ARInputs.SESSION_RESUMED, () => setInterrupted(false));
    return () => {
      inputs.remove(ARInputs.SESSION_INTERRUPTED, interrupt);
      inputs.remove(ARInputs.SESSION_RESUMED, resume);
    };
  }, [inputs]);

  const frames = mappingState?.progress ?? null;
  const text = guidanceFor({ tracking: sessionState, isInterrupted, frames, minFrames, ...experience });
  if (!text) return null;
  return (
    <View style={[styles.line, { top: safeAreaTopInset + 68 }]}>
      <View style={styles.pill}>
        <Text testID="capture_guidance" size={17} lineHeight={23} color={Colors.White} textAlign="center">
          {text}
        </Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  line: { position: 'absolute', left: 24, right: 24, alignItems: 'center', pointerEvents: 'none' },
  pill: {
    paddingHorizontal: 20,
    paddingVertical: 11,
    borderRadius: 24,
    backgroundColor: 'rgba(9, 16, 43, 0.62)',
  },
});
