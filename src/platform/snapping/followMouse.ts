import { followDrag } from '../mouseScroll/followDrag';

/** Of a wheel that has come to rest, in milliseconds. A touch pad goes on for a while after the fingers left it. */
const WHEEL_PAUSE = 140;
/** A drag this fast goes to the next item, however short it was, in points a millisecond. */
const FLICK = 0.3;
const GLIDE_MS = 320;

/**
 * Lets a mouse page through a list as a finger does: a turn of the wheel is one item, and a drag takes the list along.
 * The browser by itself would scroll by a notch and fall back.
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
  /** A wheel that still turns would stop a smooth scroll of the browser's own. */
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
