/** Maximum mouse travel that still counts as a click. */
const CLICK_SLOP = 6;
/** A mouse that was idle for longer is released with zero speed. */
const IDLE_MS = 50;

const AXES = {
  x: { client: 'clientX', across: 'clientY', scroll: 'scrollLeft' },
  y: { client: 'clientY', across: 'clientX', scroll: 'scrollTop' },
} as const;

const suppress = (event: Event) => {
  event.stopPropagation();
  event.preventDefault();
};

interface Drag {
  signal: AbortSignal;
  onStart?(): void;
  /** Receives the requested scroll offset, which may be out of bounds. */
  onMove?(offset: number): void;
  /** Receives the mouse speed in points per millisecond. */
  onEnd?(speed: number): void;
}

/** Adds mouse drag scrolling to a scroll view. */
export function attachDragScroll(
  scroller: HTMLElement,
  axis: keyof typeof AXES,
  { signal, onStart, onMove, onEnd }: Drag,
): void {
  const { client, across, scroll } = AXES[axis];

  const begin = (down: PointerEvent) => {
    if (down.pointerType !== 'mouse' || down.button !== 0) return;
    const start = scroller[scroll];
    const gesture = new AbortController();
    signal.addEventListener('abort', () => gesture.abort(), { signal: gesture.signal });
    const options = { signal: gesture.signal };
    let isDragging = false;
    let speed = 0;
    let last = down;

    const move = (event: PointerEvent) => {
      const travel = event[client] - down[client];
      if (!isDragging) {
        const crossTravel = Math.abs(event[across] - down[across]);
        // A drag along the other axis is not for this list.
        if (crossTravel > CLICK_SLOP && crossTravel > Math.abs(travel)) gesture.abort();
        if (Math.abs(travel) <= CLICK_SLOP || gesture.signal.aborted) return;
        isDragging = true;
        // Otherwise dragging would select text.
        scroller.style.userSelect = 'none';
        onStart?.();
      }
      speed = (event[client] - last[client]) / Math.max(1, event.timeStamp - last.timeStamp);
      last = event;
      scroller[scroll] = start - travel;
      onMove?.(start - travel);
    };
    const end = (event: PointerEvent) => {
      gesture.abort();
      if (!isDragging) return;
      scroller.style.userSelect = '';
      // Suppress the click that ends the drag.
      window.addEventListener('click', suppress, { capture: true, once: true });
      setTimeout(() => window.removeEventListener('click', suppress, { capture: true }));
      onEnd?.(event.timeStamp - last.timeStamp < IDLE_MS ? speed : 0);
    };
    window.addEventListener('pointermove', move, options);
    window.addEventListener('pointerup', end, options);
  };
  scroller.addEventListener('pointerdown', begin, { signal });
}
