import type { OtherApps } from './types';

export const otherApps: OtherApps = {
  isInstalled: async () => false,
  shareVideo: () => Promise.reject(new Error('A browser cannot pass a video to an app')),
  openStorePage: undefined,
};
