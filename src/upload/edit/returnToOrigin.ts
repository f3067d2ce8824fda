import type { Navigator } from '#/core/types/Navigator';
import type { ScreenDescriptor } from '#/core/types/ScreenDescriptor';

const ORIGINS = ['PROFILE', 'NOTIFICATIONS', 'SPACE_FEED'];

/** Whether a screen is a form that a link or a notification has covered. It may hold unsaved edits. */
export const isCoveredForm = (screen: ScreenDescriptor, spaceID: string) =>
  screen.name === 'EDIT_PROFILE' || (screen.name === 'SPACE_EDIT' && screen.spaceID !== spaceID);

/** Leaves the edit and publish flow of a space. Returns false when no screen that starts it is in the stack. */
export const returnToOrigin = (navigator: Pick<Navigator, 'popScreensUntil'>, spaceID: string): boolean =>
  ORIGINS.some((name) =>
    navigator.popScreensUntil((screen) => screen.name === name || isCoveredForm(screen, spaceID)),
  );
