import type { Placement } from './types';

export const placement: Placement = {
  onPage(view, answer) {
    const { left, top, width, height } = (view as unknown as Element).getBoundingClientRect();
    answer(left, top, width, height);
  },
};
