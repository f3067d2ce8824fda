/*
 * Tests the save panel and the trailer timeline by rendering them or by calling the layout
 * function directly. Buttons are found by their accessible name and pressed with mouse events.
 */
import { fireEvent, render, screen } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { Colors } from '#/ui/panelKit/Colors';
import { SaveAsPanel } from './mesh_crop/SaveAsPanel';
import { layOutTimeline, TimelineView } from './trailers/TimelineView';

/**
 * A clip has one segment fewer than it has keyframes, but an empty clip has zero, not minus one.
 */
const clipsOf = (frameCounts: number[]) =>
  frameCounts.map((frames) => ({ frames, segments: Math.max(frames - 1, 0) }));

function press(name: string): void {
  const button = screen.getByRole('button', { name });
  fireEvent.mouseDown(button);
  fireEvent.mouseUp(button);
}

// A budget that is not a number, such as abc, ends up as 6000.
test.each([
  ['6.0k', 6000],
  ['800', 800],
  ['1.25k', 1250],
  ['abc', 6000],
])('processing starts with what the fields show, without leaving them: %s', (budget, vertexBudget) => {
  // No blur event is fired after the changes, so the values must reach the callback straight from
  // the fields. The name of 1001 characters arrives cut to 1000.
  const start = vi.fn();
  render(<SaveAsPanel startDisabled={false} toggleSaveAsPanel={() => {}} startProcessing={start} />);
  fireEvent.change(screen.getByTestId('save-as-editable-name'), { target: { value: 'x'.repeat(1001) } });
  fireEvent.change(screen.getByTestId('save-as-editable-vertex'), { target: { value: budget } });
  press('512');
  press('START PROCESSING');
  expect(start).toHaveBeenCalledExactlyOnceWith({ name: 'x'.repeat(1000), vertexBudget, textureLevel: 512 });
});

// The last clip decides: one keyframe there gives nothing to fly along, while an empty clip after
// a playable one does no harm.
test.each([
  [[0], false],
  [[1], false],
  [[2], true],
  [[2, 0], true],
  [[2, 1], false],
])('clips of %j keyframes can be played: %s', (frameCounts, canPlay) => {
  const onPlayPause = vi.fn();
  const numFrames = frameCounts.reduce((sum, frames) => sum + frames);
  render(
    <TimelineView
      clips={clipsOf(frameCounts)}
      numFrames={numFrames}
      isPlaying={false}
      shouldLoop={false}
      onPlayPause={onPlayPause}
    />,
  );
  press('Play');
  expect(onPlayPause).toHaveBeenCalledTimes(Number(canPlay));
});

// The slice drops the three gray marks. The first clip has one segment and ends at 10, where the
// second starts, so two ticks share that place and the white one, coming later, lies on top.
test('the timeline draws a bar per clip and a tick per keyframe', () => {
  const { purple, pink, white } = Colors;
  expect(
    layOutTimeline(clipsOf([2, 3]), 120, 10)
      .slice(3)
      .map(Object.values),
  ).toEqual([
    [0, 10, 8, purple],
    [10, 20, 8, pink],
    [0, 2, 16, purple],
    [10, 2, 16, purple],
    [10, 2, 16, white],
    [20, 2, 8, white],
    [30, 2, 16, white],
  ]);
});
