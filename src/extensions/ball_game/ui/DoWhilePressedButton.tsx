/*
 * A ref holds how many more frames the action may run, and the per-frame listener counts it down.
 * The ref avoids a re-render when a press starts or ends.
 */
import { useRef } from 'react';
import { isAssistiveClick } from '#/ui/panelKit/isAssistiveClick';
import { KzTouchableOpacity, type KzTouchableOpacityProps } from '#/ui/panelKit/KzTouchableOpacity';
import { type UIUpdateListener, useUIUpdate } from './gameContexts';

interface Props extends Pick<KzTouchableOpacityProps, 'style' | 'aria-label'> {
  onWhilePressed: UIUpdateListener;
}

/** Runs its action once per frame while pressed, or once per click from a keyboard or a screen reader. */
export function DoWhilePressedButton({ onWhilePressed, ...other }: Props) {
  const framesLeft = useRef(0);
  const runForFrames = (frames: number) => {
    // Infinity minus one is still Infinity, so a held press repeats until onPressOut sets zero. An
    // assistive click sets 1, which gives exactly one run.
    framesLeft.current = frames;
  };
  useUIUpdate((update) => {
    if (framesLeft.current === 0) return;
    framesLeft.current--;
    onWhilePressed(update);
  });
  return (
    <KzTouchableOpacity
      {...other}
      onPressIn={() => runForFrames(Number.POSITIVE_INFINITY)}
      onPressOut={() => runForFrames(0)}
      onPress={(event) => event.type === 'click' && isAssistiveClick(event) && runForFrames(1)}
    />
  );
}
