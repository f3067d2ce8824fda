import { attachDragScroll } from '../mouseScroll/attachDragScroll';

/** A touch has no direction until it has moved this far. */
const TOUCH_SLOP = 6;

interface PullListener {
  /** How far the list is pulled down past its top; 0 when the pull is cancelled. */
  onPull(distance: number): void;
  onRelease(): void;
}

/** Reports pulls on a scroll view by finger or mouse. Returns an unsubscribe function. */
export function attachPullGesture(scroller: HTMLElement, { onPull, onRelease }: PullListener): () => void {
  const controller = new AbortController();
  const options = { signal: controller.signal, passive: true };
  // Keeps the browser's own pull to refresh from reloading the page.
  scroller.style.overscrollBehaviorY = 'contain';

  let start: Touch | undefined;
  let isPulling = false;
  const reset = () => {
    start = undefined;
    isPulling = false;
  };
  const begin = ({ touches }: TouchEvent) => {
    if (isPulling) onPull(0);
    reset();
    if (touches.length === 1 && scroller.scrollTop <= 0) start = touches[0];
  };
  const move = ({ touches: [touch] }: TouchEvent) => {
    if (!start || !touch) return;
    const dy = touch.clientY - start.clientY;
    const dx = Math.abs(touch.clientX - start.clientX);
    if (!isPulling && Math.hypot(dy, dx) < TOUCH_SLOP) return;
    if (!isPulling && dy <= dx) return reset();
    isPulling = true;
    onPull(scroller.scrollTop > 0 ? 0 : Math.max(0, dy));
  };
  const end = ({ type }: TouchEvent) => {
    if (isPulling && type === 'touchend') onRelease();
    else if (isPulling) onPull(0);
    reset();
  };
  scroller.addEventListener('touchstart', begin, options);
  scroller.addEventListener('touchmove', move, options);
  scroller.addEventListener('touchend', end, options);
  scroller.addEventListener('touchcancel', end, options);

  attachDragScroll(scroller, 'y', {
    signal: controller.signal,
    onMove: (offset) => onPull(Math.max(0, -offset)),
    onEnd: onRelease,
  });
  return () => controller.abort();
}
