import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';
import type { KeepAwake } from './types';

const TAG = 'plenoro';

// A device that refuses, for example to save its battery, only lets the display go dark.
export const keepAwake: KeepAwake = {
  on() {
    activateKeepAwakeAsync(TAG).catch(() => {});
  },
  off() {
    deactivateKeepAwake(TAG).catch(() => {});
  },
};
