import type { Navigator } from '#/core/types/Navigator';

const ORIGINS = ['PROFILE', 'NOTIFICATIONS', 'SPACE_FEED'] as const;

/** Leaves the edit and publish flow. Returns false when none of the screens that start it is in the stack. */
export const returnToOrigin = (navigator: Pick<Navigator, 'popScreensUntil'>): boolean =>
  ORIGINS.some((name) => navigator.popScreensUntil(name));
