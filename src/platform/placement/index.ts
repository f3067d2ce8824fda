import type { Placement } from './types';

export const placement: Placement = {
  onPage: (view, answer) =>
    view.measure((_x, _y, width, height, left, top) => answer(left, top, width, height)),
};
