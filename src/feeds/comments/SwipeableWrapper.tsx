import { type ReactNode, useState } from 'react';
import { Animated, PanResponder, Pressable, StyleSheet, type ViewStyle } from 'react-native';
import { MovingFrame } from '#/platform/motion';
import { Colors } from '#/ui/appKit/Colors';
import { Icon } from '#/ui/appKit/icons/Icon';
import { NATIVE_DRIVER } from '#/ui/appKit/nativeDriver';

const ACTION_WIDTH = 66;
const FRICTION = 2;
const OPEN_THRESHOLD = 40;
/** A finger must move this far sideways before the row takes over from the list. */
const SLOP = 10;

function createSwipe() {
  /** How far the row is open, from 0 to `ACTION_WIDTH`. */
  const reveal = new Animated.Value(0);
  let isOpen = false;
  const revealAt = (dx: number) =>
    Math.max(0, Math.min(ACTION_WIDTH, (isOpen ? ACTION_WIDTH : 0) - dx / FRICTION));
  const settle = (open: boolean) => {
    isOpen = open;
    Animated.timing(reveal, {
      toValue: open ? ACTION_WIDTH : 0,
      duration: 150,
      useNativeDriver: NATIVE_DRIVER,
    }).start();
  };
  const { panHandlers } = PanResponder.create({
    // A tap on an open row only closes it.
    onStartShouldSetPanResponderCapture: () => isOpen,
    onMoveShouldSetPanResponderCapture: (_, { dx, dy }) => Math.abs(dx) > SLOP && Math.abs(dx) > Math.abs(dy),
    onPanResponderTerminationRequest: () => false,
    onPanResponderMove: (_, { dx }) => reveal.setValue(revealAt(dx)),
    onPanResponderRelease: (_, { dx }) => settle(Math.abs(dx) > SLOP && revealAt(dx) > OPEN_THRESHOLD),
    onPanResponderTerminate: () => settle(isOpen),
  });
  const slide = (from: number, to: number) => ({
    transform: [
      { translateX: reveal.interpolate({ inputRange: [0, ACTION_WIDTH], outputRange: [from, to] }) },
    ],
  });
  return { panHandlers, settle, rowMotion: slide(0, -ACTION_WIDTH), actionMotion: slide(64, 0) };
}

/** A row that swipes left to reveal a delete button. Keyboards and screen readers reach the button directly. */
export function SwipeableWrapper({
  commentContent,
  deleteComment,
}: {
  commentContent: ReactNode;
  deleteComment: () => void;
}) {
  const [{ panHandlers, settle, rowMotion, actionMotion }] = useState(createSwipe);
  return (
    <MovingFrame>
      <Animated.View style={[styles.action, actionMotion]}>
        <Pressable
          role="button"
          aria-label="Delete comment"
          onPress={deleteComment}
          onFocus={() => settle(true)}
          onBlur={() => settle(false)}
          style={styles.button}
        >
          <Icon name="delete" size={18} color={Colors.White} />
        </Pressable>
      </Animated.View>
      <Animated.View {...panHandlers} style={[styles.row, rowMotion]}>
        {commentContent}
      </Animated.View>
    </MovingFrame>
  );
}

const styles = StyleSheet.create({
  // The browser keeps vertical drags for the list.
  row: { touchAction: 'pan-y' } as ViewStyle,
  action: { position: 'absolute', top: 0, bottom: 0, right: 0, width: ACTION_WIDTH },
  button: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.Pink },
});
