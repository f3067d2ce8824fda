import { attachDragScroll } from './attachDragScroll';
import type { MouseScroll } from './types';

export const mouseScroll: MouseScroll = {
  attach(scroller) {
    const row = scroller as HTMLElement;
    const controller = new AbortController();
    const { signal } = controller;
    attachDragScroll(row, 'x', { signal });
    const onWheel = (event: WheelEvent) => {
      if (event.deltaX || row.scrollWidth <= row.clientWidth) return;
      event.preventDefault();
      row.scrollLeft += event.deltaY;
    };
    row.addEventListener('wheel', onWheel, { signal, passive: false });
    return () => controller.abort();
  },
};
