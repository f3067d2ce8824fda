import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';
import type { KeepAwake } from './types';

const TAG = 'plenoro';

// A rejection, for example in battery saver mode, only means that the display may sleep.
export const keepAwake: KeepAwake = {
  on() {
    activateKeepAwakeAsync(TAG).catch(() => {});
  },
  off() {
    deactivateKeepAwake(TAG).catch(() => {});
  },
};
