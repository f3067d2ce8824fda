import { useRef } from 'react';
import { isAssistiveClick } from '#/ui/panelKit/isAssistiveClick';
import { KzTouchableOpacity, type KzTouchableOpacityProps } from '#/ui/panelKit/KzTouchableOpacity';
import { type UIUpdateListener, useUIUpdate } from './gameContexts';

interface Props extends Pick<KzTouchableOpacityProps, 'style' | 'aria-label'> {
  onWhilePressed: UIUpdateListener;
}

/** Acts once a frame while it is held. A keyboard or a screen reader cannot hold it, and acts once per click. */
export function DoWhilePressedButton({ onWhilePressed, ...other }: Props) {
  const framesLeft = useRef(0);
  const actFor = (frames: number) => {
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
      onPressIn={() => actFor(Number.POSITIVE_INFINITY)}
      onPressOut={() => actFor(0)}
      onPress={(event) => event.type === 'click' && isAssistiveClick(event) && actFor(1)}
    />
  );
}
