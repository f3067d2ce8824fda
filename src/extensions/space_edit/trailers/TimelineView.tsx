/*
 * Shows the trailer being edited as a strip of clips and keyframes beside a play button, with a
 * marker that runs along it during the preview. The layout is a pure function of the clips and the
 * widths, and is recomputed on each render. The marker is an animation of its own, started and
 * restarted by effects and not driven frame by frame through props.
 */
import { useContext, useEffect, useMemo } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { CanvasUpdatedCtx } from '#/editor/shell/CanvasUpdatedCtx';
import { LinearGradient } from '#/platform/gradient';
import { Colors } from '#/ui/panelKit/Colors';
import { ImageButton } from '#/ui/panelKit/ImageButton';
import { KzView } from '#/ui/panelKit/KzView';
import { iconPreset } from '../iconPreset';
import { createTimelineAnimations } from './createTimelineAnimations';
import { getTimelineWidths, TrailersConstants } from './TrailersConstants';
import type { ClipSummary } from './TrailersExtension';

const { FRAME_DURATION, MAX_DURATION, PLAY_CELL_SIZE, PLAY_ICON_SRC, PAUSE_ICON_SRC } = TrailersConstants;
const PLAY_BUTTON_SIZE = 36;
const PLAY_COLORS = [Colors.pink, Colors.peach] as const;
const TICK_WIDTH = 2;

interface Props {
  numFrames: number;
  isPlaying: boolean;
  /** The preview has just returned to its start. */
  shouldLoop: boolean;
  clips: readonly ClipSummary[];
  onPlayPause(): void;
}

/** The play button, and the clips and keyframes on a line as long as a full trailer. */
export function TimelineView({ numFrames, isPlaying, shouldLoop, clips, onPlayPause }: Props) {
  const { TIMELINE_PLAY_CONTAINER_WIDTH, TIMELINE_WIDTH, SEGMENT_TIMELINE_WIDTH } = getTimelineWidths(
    useContext(CanvasUpdatedCtx).width,
  );
  // Longer than the trailer, so that the marker is still moving when the preview loops.
  const duration = numFrames * FRAME_DURATION;
  const marker = useMemo(
    () => createTimelineAnimations(duration, (TIMELINE_WIDTH * duration) / MAX_DURATION),
    [duration, TIMELINE_WIDTH],
  );
  useEffect(() => {
    if (!isPlaying) return;
    marker.animatePlay();
    // Handed over as a bare function, so it must work without its receiver.
    return marker.stopAnimatePlay;
  }, [marker, isPlaying]);
  // Runs when `shouldLoop` turns true, so the flag has to go back to false before another loop can
  // restart the marker.
  useEffect(() => {
    if (isPlaying && shouldLoop) marker.animatePlay();
  }, [marker, isPlaying, shouldLoop]);

  // A last clip with a single keyframe has no segment to play. An empty last clip is fine as long
  // as earlier ones have keyframes.
  const isDisabled = numFrames === 0 || clips.at(-1)?.frames === 1;
  const marks = layOutTimeline(clips, TIMELINE_WIDTH, SEGMENT_TIMELINE_WIDTH);
  return (
    <KzView style={[styles.row, { width: TIMELINE_PLAY_CONTAINER_WIDTH }]}>
      <KzView style={styles.playCell}>
        {!isDisabled && <LinearGradient colors={PLAY_COLORS} style={styles.playDisc} />}
        <ImageButton
          altText={isPlaying ? 'Pause' : 'Play'}
          source={isPlaying ? PAUSE_ICON_SRC : PLAY_ICON_SRC}
          preset={iconPreset(PLAY_BUTTON_SIZE, isDisabled)}
          disabled={isDisabled}
          onPress={onPlayPause}
        />
      </KzView>
      <KzView pointerEvents="none" style={[styles.timeline, { width: TIMELINE_WIDTH }]}>
        {marks.map((mark, i) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the marks are stateless rectangles
          <View key={i} style={[styles.mark, mark]} />
        ))}
        {isPlaying && (
          <Animated.View testID="trailers_marker" style={[styles.marker, marker.getPlayMarkerStyle()]} />
        )}
      </KzView>
    </KzView>
  );
}

/** The timeline's rectangles from back to front: the base line, a bar per clip and a tick per keyframe. */
export function layOutTimeline(clips: readonly ClipSummary[], width: number, segmentWidth: number) {
  // The keys are style names, since each mark is used directly as a View's style. Their order
  // matters to the layout test, which compares the values as a list.
  const mark = (left: number, width: number, height: number, backgroundColor: string) => ({
    left,
    width,
    height,
    backgroundColor,
  });
  const bars = [
    mark(0, width, 2, Colors.gray),
    mark(0, TICK_WIDTH, 16, Colors.gray),
    mark(width - TICK_WIDTH, TICK_WIDTH, 16, Colors.gray),
  ];
  // Collected apart from the bars so that every tick is drawn above every bar, including that of
  // the next clip.
  const ticks: typeof bars = [];
  let left = 0;
  for (const [i, { frames, segments }] of clips.entries()) {
    // Only the last clip is highlighted, even when it is empty: with 3 and 0 keyframes, the clip
    // of 3 is purple.
    const isLast = i === clips.length - 1;
    if (segments > 0) bars.push(mark(left, segments * segmentWidth, 8, isLast ? Colors.pink : Colors.purple));
    for (let frame = 0; frame < frames; frame++) {
      // The first and last keyframes of a clip get tall ticks, so three keyframes give 16, 8, 16.
      // With a single keyframe both tests hold.
      const height = frame === 0 || frame === segments ? 16 : 8;
      ticks.push(
        mark(left + frame * segmentWidth, TICK_WIDTH, height, isLast ? Colors.white : Colors.purple),
      );
    }
    // The next clip starts where this one ends. With segments 23 wide, clips of 2 and 1 segments
    // start at 0 and 46. A clip without segments takes no room, so its tick falls on the end of
    // the clip before it.
    left += segments * segmentWidth;
  }
  return [...bars, ...ticks];
}

/**
 * Marks and marker have no top of their own: the timeline's justifyContent centres them
 * vertically, whatever their height.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', height: PLAY_CELL_SIZE, justifyContent: 'space-between' },
  playCell: { width: PLAY_CELL_SIZE, alignItems: 'center', justifyContent: 'center' },
  playDisc: {
    position: 'absolute',
    width: PLAY_BUTTON_SIZE,
    height: PLAY_BUTTON_SIZE,
    borderRadius: PLAY_BUTTON_SIZE / 2,
    borderWidth: 1,
    borderColor: Colors.white,
  },
  timeline: { justifyContent: 'center' },
  mark: { position: 'absolute' },
  marker: { position: 'absolute', left: 0, width: TICK_WIDTH, height: 20, backgroundColor: Colors.white },
});
