import type { Placement } from './types';

export const placement: Placement = {
  measureOnPage(view, callback) {
    const { left, top, width, height } = (view as unknown as Element).getBoundingClientRect();
    callback(left, top, width, height);
  },
};
