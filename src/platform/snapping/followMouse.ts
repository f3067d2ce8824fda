import { followDrag } from '../mouseScroll/followDrag';

/** The gap that ends a wheel gesture. Trackpads keep sending events after the fingers lift. */
const WHEEL_PAUSE = 140;
/** In points per millisecond. A drag this fast goes to the next item, however short it was. */
const FLICK = 0.3;
const GLIDE_MS = 320;

/**
 * Adds mouse paging to a list: a wheel gesture moves one item, and dragging scrolls. By default the browser would
 * scroll one notch and snap back.
 */
export function followMouse(scroller: HTMLElement, itemHeight: number): () => void {
  const listening = new AbortController();
  const { signal } = listening;
  const snapType = scroller.style.scrollSnapType;
  const indexNow = () => scroller.scrollTop / itemHeight;

  let frame = 0;
  const takeOver = () => {
    cancelAnimationFrame(frame);
    scroller.style.scrollSnapType = 'none';
  };
  /** Animates manually, because further wheel events would cancel a native smooth scroll. */
  const goTo = (index: number) => {
    takeOver();
    const from = scroller.scrollTop;
    const last = Math.round(scroller.scrollHeight / itemHeight) - 1;
    const way = Math.min(Math.max(index, 0), last) * itemHeight - from;
    const start = performance.now();
    const glide = () => {
      const left = 1 - Math.min(1, (performance.now() - start) / GLIDE_MS);
      scroller.scrollTop = from + way * (1 - left ** 3);
      if (left > 0) frame = requestAnimationFrame(glide);
      else scroller.style.scrollSnapType = snapType;
    };
    glide();
  };

  let wheelAt = Number.NEGATIVE_INFINITY;
  const turn = (event: WheelEvent) => {
    if (event.ctrlKey || Math.abs(event.deltaX) > Math.abs(event.deltaY)) return;
    event.preventDefault();
    const isNew = event.timeStamp - wheelAt > WHEEL_PAUSE;
    wheelAt = event.timeStamp;
    if (isNew) goTo(Math.round(indexNow()) + Math.sign(event.deltaY));
  };
  scroller.addEventListener('wheel', turn, { signal, passive: false });

  followDrag(scroller, 'y', {
    signal,
    onStart: takeOver,
    onEnd(speed) {
      const index = indexNow();
      if (Math.abs(speed) < FLICK) goTo(Math.round(index));
      else goTo(speed < 0 ? Math.ceil(index) : Math.floor(index));
    },
  });
  return () => {
    listening.abort();
    cancelAnimationFrame(frame);
  };
}
