import { hide, preventAutoHideAsync } from 'expo-splash-screen';
import type { Splash } from './types';

const MAX_MS = 3000;

export const splash: Splash = {
  keep() {
    preventAutoHideAsync().catch(() => {});
    setTimeout(hide, MAX_MS);
  },
  hide,
};
