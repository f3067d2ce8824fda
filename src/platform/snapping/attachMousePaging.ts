import { attachDragScroll } from '../mouseScroll/attachDragScroll';

/** The gap that ends a wheel gesture. Trackpads keep sending events after the fingers lift. */
const WHEEL_PAUSE_MS = 140;
/** In points per millisecond. A drag this fast goes to the next item, however short it was. */
const FLICK_SPEED = 0.3;
const GLIDE_MS = 320;

/**
 * Adds mouse paging to a list: a wheel gesture moves one item, and dragging scrolls. By default the browser would
 * scroll one notch and snap back.
 */
export function attachMousePaging(scroller: HTMLElement, itemHeight: number): () => void {
  const controller = new AbortController();
  const { signal } = controller;
  const snapType = scroller.style.scrollSnapType;
  const currentIndex = () => scroller.scrollTop / itemHeight;

  let frame = 0;
  const disableSnap = () => {
    cancelAnimationFrame(frame);
    scroller.style.scrollSnapType = 'none';
  };
  /** Animates manually, because further wheel events would cancel a native smooth scroll. */
  const goTo = (index: number) => {
    disableSnap();
    const from = scroller.scrollTop;
    const last = Math.round(scroller.scrollHeight / itemHeight) - 1;
    const distance = Math.min(Math.max(index, 0), last) * itemHeight - from;
    const start = performance.now();
    const glide = () => {
      const remaining = 1 - Math.min(1, (performance.now() - start) / GLIDE_MS);
      scroller.scrollTop = from + distance * (1 - remaining ** 3);
      if (remaining > 0) frame = requestAnimationFrame(glide);
      else scroller.style.scrollSnapType = snapType;
    };
    glide();
  };

  let wheelAt = Number.NEGATIVE_INFINITY;
  const onWheel = (event: WheelEvent) => {
    if (event.ctrlKey || Math.abs(event.deltaX) > Math.abs(event.deltaY)) return;
    event.preventDefault();
    const isNew = event.timeStamp - wheelAt > WHEEL_PAUSE_MS;
    wheelAt = event.timeStamp;
    if (isNew) goTo(Math.round(currentIndex()) + Math.sign(event.deltaY));
  };
  scroller.addEventListener('wheel', onWheel, { signal, passive: false });

  attachDragScroll(scroller, 'y', {
    signal,
    onStart: disableSnap,
    onEnd(speed) {
      const index = currentIndex();
      if (Math.abs(speed) < FLICK_SPEED) goTo(Math.round(index));
      else goTo(speed < 0 ? Math.ceil(index) : Math.floor(index));
    },
  });
  return () => {
    controller.abort();
    cancelAnimationFrame(frame);
    scroller.style.scrollSnapType = snapType;
  };
}
