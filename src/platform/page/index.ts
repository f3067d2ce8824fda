import type { Page } from './types';

export const page: Page = {
  isFrame: false,
  path: '',
  search: '',
  reload() {},
  confirmLeaving: () => () => {},
};
