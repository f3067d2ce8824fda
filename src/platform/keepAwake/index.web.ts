import type { KeepAwake } from './types';

let lock: Promise<WakeLockSentinel | undefined> | undefined;

function request(): void {
  // A refusal, for example in battery saver mode, only means that the display may sleep.
  lock = navigator.wakeLock?.request('screen').catch(() => undefined);
}

/** The browser releases the lock when the page is hidden. */
function renew(): void {
  if (!document.hidden) request();
}

export const keepAwake: KeepAwake = {
  on() {
    request();
    document.addEventListener('visibilitychange', renew);
  },
  off() {
    document.removeEventListener('visibilitychange', renew);
    lock?.then((sentinel) => sentinel?.release());
    lock = undefined;
  },
};
