import type { Rejections } from './types';

export const rejections: Rejections = {
  onUnhandled(listener) {
    addEventListener('unhandledrejection', ({ reason }) => listener(reason));
  },
};
