import { useRef, useState } from 'react';
import { Animated, type GestureResponderEvent, StyleSheet, type ViewStyle } from 'react-native';
import type { Scene } from '#/runtime';
import { NO_RETENTION } from '#/ui/panelKit/ButtonWrapper';
import { Coachmark } from '#/ui/panelKit/Coachmark';
import { Colors } from '#/ui/panelKit/Colors';
import { Constants } from '#/ui/panelKit/Constants';
import { KzText } from '#/ui/panelKit/KzText';
import { KzTouchableOpacity } from '#/ui/panelKit/KzTouchableOpacity';
import { KzView } from '#/ui/panelKit/KzView';
import type { PressMoveEvent, PressReleaseEvent } from '#/ui/panelKit/pressEvents';
import { RemoteImage } from '#/ui/RemoteImage';
import { textSize } from '#/ui/textSize';
import { NotesConstants, UITestIDs } from '../NotesConstants';
import { createNoteCreateViewAnimations } from './createNoteCreateViewAnimations';

const SIZE = Constants.buttonWidth;
const { MAX_NOTES } = NotesConstants;

interface NoteCreateViewProps {
  scene: Pick<Scene, 'time'>;
  noteCount: number;
  /** In seconds of scene time. */
  minDurationToBeADrag: number;
  onPressIn: (event: GestureResponderEvent) => void;
  onPressOut: (event: GestureResponderEvent) => void;
  onPress: (event: GestureResponderEvent) => void;
  /** The touchable keeps the first `onPressMove` and `onPressRelease` that it is given. */
  onPressMove: (event: PressMoveEvent) => void;
  onPressRelease: (event: PressReleaseEvent) => void;
  onPressCancel: () => void;
}

/** The button that a new note is dragged out of, or a counter once the space is full. */
export function NoteCreateView(props: NoteCreateViewProps) {
  return (
    <KzView style={styles.slot}>
      {props.noteCount < MAX_NOTES ? (
        <CreateButton {...props} />
      ) : (
        <KzView stopEventPropagation pointerEvents="auto" style={[styles.circle, styles.ring, styles.ground]}>
          <KzText style={styles.count}>{`${props.noteCount}/${MAX_NOTES}`}</KzText>
          <KzText style={styles.count}>Notes</KzText>
        </KzView>
      )}
    </KzView>
  );
}

function CreateButton({ scene, minDurationToBeADrag, ...props }: NoteCreateViewProps) {
  const [animations] = useState(createNoteCreateViewAnimations);
  const [hasStartedDragging, setDragging] = useState(false);
  const [isImageLoaded, setImageLoaded] = useState(false);
  const [onLoad] = useState(() => () => setImageLoaded(true));
  const touch = useRef({ pressOuts: 0, pressInTime: 0 }).current;

  const onPressIn = (event: GestureResponderEvent) => {
    props.onPressIn(event);
    animations.animateJump();
    if (touch.pressOuts === 0) {
      animations.animateEndPulse();
      animations.animateGrow();
      animations.animateCoachmarkUp();
    }
    touch.pressInTime = scene.time();
  };
  const onPressOut = (event: GestureResponderEvent) => {
    props.onPressOut(event);
    if (touch.pressOuts++ === 0) {
      animations.animateToX();
      animations.animateCoachmarkFadeOut();
      animations.stopAnimatingCoachmarkUp();
    }
    setDragging(true);
    animations.animateShrink();
  };
  const onPress = (event: GestureResponderEvent) => {
    props.onPress(event);
    // Lifting over the button is itself a press-out, so one means that the finger never left.
    if (touch.pressOuts <= 1 && scene.time() - touch.pressInTime < minDurationToBeADrag) {
      animations.animateBeginPulse();
    }
  };
  const rest = () => {
    touch.pressOuts = 0;
    setDragging(false);
    animations.animateShrink();
    animations.animateToPlus();
    animations.animateCoachmarkFadeIn();
    animations.animateCoachmarkDown();
  };

  return (
    <KzView stopEventPropagation style={styles.circle}>
      <Animated.View style={[styles.coachmark, animations.getCoachmarkStyle()]}>
        <Coachmark header={NotesConstants.NOTE_CREATE_COACHMARK_TEXT} />
      </Animated.View>
      <KzView style={[styles.circle, styles.layer, styles.ground]} />
      <Animated.View style={[styles.layer, animations.getRingEnlargeTranslateStyle()]}>
        <Animated.View style={animations.getRingEnlargeStyle()}>
          <Animated.View
            style={[
              styles.circle,
              styles.ring,
              !isImageLoaded && styles.hiddenRing,
              animations.getRingPulseStyle(),
              animations.getRingOpacityStyle(hasStartedDragging),
            ]}
          >
            <Animated.View style={[styles.dot, animations.getRingDotBackgroundColorStyle()]} />
          </Animated.View>
        </Animated.View>
      </Animated.View>
      <Animated.View style={[styles.layer, animations.getIconJumpStyle()]}>
        <Animated.View style={animations.getIconRotateStyle()}>
          <RemoteImage uri={NotesConstants.PLUS_ICON_URI} onLoad={onLoad} style={styles.icon} />
        </Animated.View>
      </Animated.View>
      <KzTouchableOpacity
        aria-label="Drag to place a note"
        testID={UITestIDs.NoteCreateButton}
        style={[styles.circle, styles.touchArea]}
        pressRetentionOffset={NO_RETENTION}
        onPressIn={onPressIn}
        onPressOut={onPressOut}
        onPress={onPress}
        onPressMove={props.onPressMove}
        onPressRelease={(event) => {
          props.onPressRelease(event);
          rest();
        }}
        onPressCancel={() => {
          props.onPressCancel();
          rest();
        }}
      />
    </KzView>
  );
}

const styles = StyleSheet.create({
  slot: { alignItems: 'center', marginBottom: 16 },
  circle: {
    width: SIZE,
    height: SIZE,
    borderRadius: SIZE / 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
  layer: { position: 'absolute', pointerEvents: 'none' },
  ground: { backgroundColor: Colors.coachmarkBackground },
  ring: { borderWidth: Constants.borderWidth, borderColor: Colors.white },
  hiddenRing: { borderColor: 'transparent' },
  dot: { width: 6, height: 6, borderRadius: 3 },
  icon: { width: Constants.iconSize, height: Constants.iconSize },
  coachmark: { position: 'absolute', bottom: SIZE + 10, width: 200, height: 48, pointerEvents: 'none' },
  // Without this a browser takes the drag for a scroll and cancels the touch.
  touchArea: { touchAction: 'none' } as ViewStyle,
  count: textSize(12, 13),
});
