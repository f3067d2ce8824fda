import type { Page } from './types';

export const page: Page = {
  isFrame: document.documentElement.classList.contains('framed'),
  path: location.pathname,
  query: new URLSearchParams(location.search),
  root: document.getElementById('root') ?? undefined,
};
