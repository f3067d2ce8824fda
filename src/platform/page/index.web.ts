import type { Page } from './types';

export const page: Page = {
  isFrame: document.documentElement.classList.contains('framed'),
  path: location.pathname,
  root: document.getElementById('root') ?? undefined,
};
