import { outsideCalls } from '../outsideCalls';
import { SyncStatus, type Updates } from './types';

const note = outsideCalls.of('Updates');

// Stub: there is no update service, so the app runs its embedded bundle.
export const updates: Updates = {
  notifyAppReady: async () => note('app is ready'),
  getRunningUpdate: async () => undefined,
  async checkForUpdate() {
    note('check');
    return undefined;
  },
  async sync(_options, onStatus) {
    note('sync');
    onStatus(SyncStatus.UP_TO_DATE);
  },
  restartApp: () => note('restart'),
};
