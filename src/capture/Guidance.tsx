/*
 * Puts one line of text over the camera view, chosen from the AR session state, the frame count
 * and the user's earlier experience. `Guidance` tracks interruptions, asks `useCaptureTip` for a
 * tip while a recording runs normally, and otherwise falls back to the text from `guidanceFor`. A
 * tip is drawn by `TipPill` with its progress and a skip button, while a hint is a plain pill that
 * takes no touches.
 */
import { useContext, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ARContext } from '#/app/contexts/ARContext';
import { ARInputs, type InputEmitter } from '#/runtime';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { Icon } from '#/ui/appKit/icons/Icon';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';
import { type CaptureExperience, captureHints } from './captureHints';
import type { CaptureTip } from './captureTips';
import { guidanceFor } from './guidanceFor';
import { useCaptureTip } from './useCaptureTip';

interface Props {
  inputs: InputEmitter;
  minFrames: number;
  /** Shown one by one during the user's first recordings, in place of the hints. */
  tips: readonly CaptureTip[];
}

/** Shows one line about the next step of a capture: a tip or a hint. */
export function Guidance({ inputs, minFrames, tips }: Props) {
  const { safeAreaTopInset } = useContext(DimensionsContext);
  const { sessionState, mappingState } = useContext(ARContext);
  // These values also hold until the read below resolves, so the first render does not wait for
  // it.
  const [experience, setExperience] = useState<CaptureExperience>({
    isGuided: false,
    knowsExtraScanning: true,
  });
  const [isInterrupted, setInterrupted] = useState(false);

  useEffect(() => {
    // If the read fails, the user is treated as experienced.
    captureHints.read().then(setExperience, () => {});
    // Both handles are kept because `remove` needs them. When `inputs` changes, the effect
    // unsubscribes from the old emitter before it listens to the new one.
    const interrupt = inputs.on(ARInputs.SESSION_INTERRUPTED, () => setInterrupted(true));
    const resume = inputs.on(ARInputs.SESSION_RESUMED, () => setInterrupted(false));
    return () => {
      inputs.remove(ARInputs.SESSION_INTERRUPTED, interrupt);
      inputs.remove(ARInputs.SESSION_RESUMED, resume);
    };
  }, [inputs]);

  // Null means that nothing is being recorded. A count of 0 is a running recording, and `??` keeps
  // it.
  const frames = mappingState?.progress ?? null;
  // Warnings, and the news that there are enough frames, come first.
  const isActive =
    frames !== null && frames < minFrames && !isInterrupted && sessionState?.state === 'normal';
  // Called on every render, as hooks must be, with `isActive` telling it whether a tip may be
  // shown. With a minimum of 80, a count of 79 is still active and 80 is not.
  const { tip, progress, skip } = useCaptureTip({ inputs, tips, isActive });
  const text = guidanceFor({ tracking: sessionState, isInterrupted, frames, minFrames, ...experience });
  const line = [styles.line, { top: safeAreaTopInset + 68 }];
  // A tip wins over the hint, so the two are never on screen together.
  if (tip) {
    return (
      <View style={line}>
        <TipPill text={tip.text} progress={progress} onSkip={skip} />
      </View>
    );
  }
  // Empty text draws nothing either, not even an empty pill.
  if (!text) return null;
  return (
    <View style={line}>
      <View style={styles.pill}>
        <Text testID="capture_guidance" size={17} lineHeight={23} color={Colors.White} textAlign="center">
          {text}
        </Text>
      </View>
    </View>
  );
}

interface TipPillProps {
  text: string;
  /**
   * A share from 0 to 1. It becomes the width of the fill, so 0.4 gives 40%, and at 1 the close
   * icon turns into a check mark.
   */
  progress: number;
  onSkip: () => void;
}

/** Fills up while the user follows the tip. */
function TipPill({ text, progress, onSkip }: TipPillProps) {
  return (
    <View style={styles.tip}>
      <View style={[styles.progress, { width: `${progress * 100}%` }]} />
      <Text testID="capture_tip" size={17} lineHeight={23} color={Colors.White} style={styles.tipText}>
        {text}
      </Text>
      <Touchable testID="skip_tip_button" label="Skip the tips" onPress={onSkip} style={styles.skip}>
        <Icon name={progress < 1 ? 'close' : 'check-14'} size={progress < 1 ? 11 : 15} color={Colors.White} />
      </Touchable>
    </View>
  );
}

/**
 * The line spans the screen, so `box-none` lets touches beside a pill reach the view below while
 * the skip button still works. The hidden overflow of `tip` clips the progress fill to the rounded
 * corners.
 */
const styles = StyleSheet.create({
  line: { position: 'absolute', left: 24, right: 24, alignItems: 'center', pointerEvents: 'box-none' },
  pill: {
    paddingHorizontal: 20,
    paddingVertical: 11,
    borderRadius: 24,
    backgroundColor: 'rgba(9, 16, 43, 0.62)',
    pointerEvents: 'none',
  },
  tip: {
    minHeight: 45,
    paddingLeft: 20,
    borderRadius: 24,
    flexDirection: 'row',
    alignItems: 'center',
    overflow: 'hidden',
    backgroundColor: 'rgba(9, 16, 43, 0.62)',
  },
  progress: { position: 'absolute', left: 0, top: 0, bottom: 0, backgroundColor: 'rgba(139, 94, 244, 0.75)' },
  tipText: { flexShrink: 1 },
  skip: { width: 44, height: 45, alignItems: 'center', justifyContent: 'center' },
});
