/*
 * Draws the panel that passes across the view between levels. The shared winAnimation drives its
 * position, and the level and score contexts supply its text, so this component only maps progress
 * to an offset.
 */
import { useContext, useMemo } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { Colors } from '#/ui/panelKit/Colors';
import { Constants } from '#/ui/panelKit/Constants';
import { KzText } from '#/ui/panelKit/KzText';
import { getXScreenStyle, useScreenLayout } from './layout';
import { LevelCtx, ScoreCtx } from './playContexts';
import { winAnimation } from './winAnimation';

/**
 * Of the 2500 ms, the first 5 percent (125 ms) slide the panel in, it rests in the middle until
 * 2375 ms, and the last 125 ms take it out.
 */
const PROGRESS = [0, 0.05, 0.95, 1, 1];
/** Of the panel's centre from the left edge, in window widths. */
const OFFSETS = [-0.5, 0.5, 0.5, 1.5, 1.5];

/** Slides across the view after a won level. Its labels change when the next level loads. */
export function WinTransitionUI() {
  const { xScreen, yScreen } = useScreenLayout();
  const width = xScreen(1);
  const offset = useMemo(
    () => winAnimation.getInterpolation({ inputRange: PROGRESS, outputRange: OFFSETS.map((x) => x * width) }),
    [width],
  );
  // The panel is half a window wide and starts a quarter to the left, which puts its centre on the
  // left edge. At width 1000 an offset of -500 makes it span -750 to -250, out of view, and 500
  // centres it.
  const frame = { width: width / 2, left: -width / 4, bottom: yScreen(0.5) };
  return (
    <Animated.View role="status" style={[styles.panel, frame, getXScreenStyle(offset)]}>
      <LevelUI />
      <ScoreUI />
    </Animated.View>
  );
}

function LevelUI() {
  const { level } = useContext(LevelCtx);
  return <KzText bold style={styles.text}>{`Level ${level}`}</KzText>;
}

function ScoreUI() {
  const { gameScore, levelScore } = useContext(ScoreCtx);
  // A level score of zero leaves out the bonus part.
  return <KzText style={styles.text}>{`Score ${gameScore} ${levelScore ? ` +${levelScore}` : ''}`}</KzText>;
}

const styles = StyleSheet.create({
  panel: {
    position: 'absolute',
    pointerEvents: 'none',
    gap: 4,
    paddingVertical: 14,
    borderRadius: Constants.innerRadius,
    backgroundColor: Colors.transparentBackground,
  },
  text: { fontSize: 20, textAlign: 'center' },
});
