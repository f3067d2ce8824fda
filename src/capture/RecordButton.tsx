/*
 * Draws the round capture button, whose look follows from `frames` and `minFrames`. Null gives a
 * record button with a filled disc, a count below the minimum gives a growing ring and a locked
 * button, and enough frames give a stop button. The component keeps no state and calls the same
 * `onPress` for starting and stopping, so the parent has to pick the action. While the recording
 * is saved, a spinner replaces the count.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import Svg, { Circle, Defs, LinearGradient, Stop } from 'react-native-svg';
import { Colors } from '#/ui/appKit/Colors';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';
import { GREEN_GRADIENT_COLORS, PINK_GRADIENT_COLORS } from './gradientColors';

interface Props {
  /** Null while nothing is recorded. */
  frames: number | null;
  /** The number of frames after which the capture can be stopped. */
  minFrames: number;
  /**
   * Blocks presses in every state, but dims the button only while nothing is recorded. Below the
   * minimum the button is locked whatever this says.
   */
  disabled: boolean;
  /** The recording is being saved. */
  isSaving: boolean;
  onPress: () => void;
}

const SIZE = 92;
const STROKE_WIDTH = 6;
/**
 * A stroke is centred on its path, so half of it lies outside the radius. (92 - 6) / 2 = 43 puts
 * the outer edge at 46, exactly half the size, and nothing is cut off.
 */
const RADIUS = (SIZE - STROKE_WIDTH) / 2;
/**
 * About 270.2 for a radius of 43. The progress ring is one dash of this length times the progress:
 * 20 of 80 frames give 0.25, a dash of about 67.5. The rotation by -90 degrees makes it start at
 * the top instead of at the right.
 */
const CIRCUMFERENCE = 2 * Math.PI * RADIUS;

/** Starts a capture, shows its frame count, and stops it once there are enough frames. */
export function RecordButton({ frames, minFrames, disabled, isSaving, onPress }: Props) {
  // Compared with null because 0 frames is already a recording. With a minimum of 80, 79 keeps the
  // button locked and 80 unlocks it.
  const hasEnoughFrames = frames !== null && frames >= minFrames;
  // Capped because a recording can go on past the minimum: 100 of 80 frames would give 1.25, and
  // the ring stays full at 1.
  const progress = frames === null ? 0 : Math.min(1, frames / minFrames);
  // The same gradient paints the ring and the inner disc. Null never counts as enough, so the disc
  // uses the pink pair.
  const [from, to] = hasEnoughFrames ? GREEN_GRADIENT_COLORS : PINK_GRADIENT_COLORS;
  return (
    <Touchable
      testID={frames === null ? 'record_button' : 'stop_button'}
      label={
        frames === null ? 'Record' : `Stop, ${frames}${hasEnoughFrames ? '' : ` of ${minFrames}`} frames`
      }
      disabled={disabled || (frames !== null && !hasEnoughFrames)}
      onPress={onPress}
      style={[styles.button, disabled && frames === null && styles.disabled]}
    >
      <Svg width={SIZE} height={SIZE} style={StyleSheet.absoluteFill}>
        <Defs>
          <LinearGradient id="recordRing" x1="0" y1="0" x2="1" y2="1">
            <Stop offset="0" stopColor={from} />
            <Stop offset="1" stopColor={to} />
          </LinearGradient>
        </Defs>
        <Circle
          cx={SIZE / 2}
          cy={SIZE / 2}
          r={RADIUS}
          stroke={Colors.White}
          strokeOpacity={frames === null ? 1 : 0.35}
          strokeWidth={STROKE_WIDTH}
          fill={frames === null ? 'rgba(9, 16, 43, 0.3)' : 'rgba(9, 16, 43, 0.6)'}
        />
        {progress > 0 && (
          <Circle
            cx={SIZE / 2}
            cy={SIZE / 2}
            r={RADIUS}
            stroke="url(#recordRing)"
            strokeWidth={STROKE_WIDTH}
            strokeLinecap="round"
            strokeDasharray={`${CIRCUMFERENCE * progress} ${CIRCUMFERENCE}`}
            transform={`rotate(-90 ${SIZE / 2} ${SIZE / 2})`}
            fill="none"
          />
        )}
        {frames === null && <Circle cx={SIZE / 2} cy={SIZE / 2} r={RADIUS - 9} fill="url(#recordRing)" />}
      </Svg>
      {isSaving && <ActivityIndicator aria-label="Loading" color={Colors.White} />}
      {frames !== null && !isSaving && (
        <>
          {hasEnoughFrames && <View style={styles.stop} />}
          <Text
            testID="frame_count"
            bold
            size={hasEnoughFrames ? 14 : 28}
            lineHeight={hasEnoughFrames ? 18 : 30}
            color={Colors.White}
          >
            {frames}
          </Text>
          {!hasEnoughFrames && (
            <Text size={13} lineHeight={15} color={Colors.White}>
              of {minFrames}
            </Text>
          )}
        </>
      )}
    </Touchable>
  );
}

const styles = StyleSheet.create({
  button: { width: SIZE, height: SIZE, alignItems: 'center', justifyContent: 'center' },
  disabled: { opacity: 0.4 },
  stop: {
    width: 28,
    height: 28,
    marginTop: 6,
    marginBottom: 2,
    borderRadius: 7,
    backgroundColor: Colors.White,
  },
});
