import { followDrag } from './followDrag';
import type { MouseScroll } from './types';

export const mouseScroll: MouseScroll = {
  follow(scroller) {
    const row = scroller as HTMLElement;
    const listening = new AbortController();
    const { signal } = listening;
    followDrag(row, 'x', { signal });
    const turn = (event: WheelEvent) => {
      if (event.deltaX || row.scrollWidth <= row.clientWidth) return;
      event.preventDefault();
      row.scrollLeft += event.deltaY;
    };
    row.addEventListener('wheel', turn, { signal, passive: false });
    return () => listening.abort();
  },
};
