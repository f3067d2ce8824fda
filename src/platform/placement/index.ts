import type { Placement } from './types';

export const placement: Placement = {
  measureOnPage: (view, callback) =>
    view.measure((_x, _y, width, height, left, top) => callback(left, top, width, height)),
};
