/** Of a wheel that has come to rest, in milliseconds. A touch pad goes on for a while after the fingers left it. */
const WHEEL_PAUSE = 140;
/** So far a mouse may move and still click. */
const CLICK_SLACK = 6;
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
  const indexNow = () => scroller.scrollTop / itemHeight;
  const snapType = scroller.style.scrollSnapType;

  let frame = 0;
  /** A wheel that still turns would stop a smooth scroll of the browser's own. */
  const goTo = (index: number) => {
    cancelAnimationFrame(frame);
    scroller.style.scrollSnapType = 'none';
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

  let wheelAt = 0;
  scroller.addEventListener(
    'wheel',
    (event) => {
      if (event.ctrlKey || Math.abs(event.deltaX) > Math.abs(event.deltaY)) return;
      event.preventDefault();
      const isNew = event.timeStamp - wheelAt > WHEEL_PAUSE;
      wheelAt = event.timeStamp;
      if (isNew) goTo(Math.round(indexNow()) + Math.sign(event.deltaY));
    },
    { signal, passive: false },
  );

  const swallow = (event: Event) => {
    event.stopPropagation();
    event.preventDefault();
  };
  scroller.addEventListener(
    'pointerdown',
    (down) => {
      if (down.pointerType !== 'mouse' || down.button !== 0) return;
      const start = scroller.scrollTop;
      const drag = new AbortController();
      const options = { signal: AbortSignal.any([signal, drag.signal]) };
      let isDragging = false;
      let speed = 0;
      let last = down;
      window.addEventListener(
        'pointermove',
        (move) => {
          const across = Math.abs(move.clientX - down.clientX);
          const travel = move.clientY - down.clientY;
          if (!isDragging && across > CLICK_SLACK && across > Math.abs(travel)) return drag.abort();
          if (!isDragging && Math.abs(travel) <= CLICK_SLACK) return;
          if (!isDragging) {
            cancelAnimationFrame(frame);
            // Else the way of the mouse would select the texts on it.
            scroller.style.userSelect = 'none';
          }
          isDragging = true;
          speed = (move.clientY - last.clientY) / Math.max(1, move.timeStamp - last.timeStamp);
          last = move;
          scroller.style.scrollSnapType = 'none';
          scroller.scrollTop = start - travel;
        },
        options,
      );
      window.addEventListener(
        'pointerup',
        (up) => {
          drag.abort();
          if (!isDragging) return;
          scroller.style.userSelect = '';
          // The button that the drag began on was not meant.
          window.addEventListener('click', swallow, { capture: true, once: true });
          setTimeout(() => window.removeEventListener('click', swallow, { capture: true }));
          const isFlick = Math.abs(speed) > FLICK && up.timeStamp - last.timeStamp < 50;
          const index = indexNow();
          const target = isFlick ? (speed < 0 ? Math.ceil(index) : Math.floor(index)) : Math.round(index);
          goTo(target);
        },
        options,
      );
    },
    { signal },
  );
  return () => {
    listening.abort();
    cancelAnimationFrame(frame);
  };
}
