import type { EarlyPlayer } from './EarlyPlayer';

declare global {
  /** A global, because the page's inline script shares no modules with the app. */
  var __earlyPlayer: EarlyPlayer | undefined;
}

/** Returns the player that the page opened before the app started, until it is closed. Browser only. */
export const getEarlyPlayer = () => globalThis.__earlyPlayer;
