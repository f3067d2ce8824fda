import type { KeepAwake } from './types';

let lock: Promise<WakeLockSentinel | undefined> | undefined;

export const keepAwake: KeepAwake = {
  on() {
    // A refusal, for example in battery saver mode, only means that the display may sleep.
    lock ??= navigator.wakeLock?.request('screen').catch(() => undefined);
  },
  off() {
    lock?.then((sentinel) => sentinel?.release());
    lock = undefined;
  },
};
