import { vendorCalls } from '../vendorCalls';
import { SyncStatus, type Updates } from './types';

const logCall = vendorCalls.logger('Updates');

// Stub: there is no update service, so the app runs its embedded bundle.
export const updates: Updates = {
  notifyAppReady: async () => logCall('app is ready'),
  getRunningUpdate: async () => undefined,
  async checkForUpdate() {
    logCall('check');
    return undefined;
  },
  async sync(_options, onStatus) {
    logCall('sync');
    onStatus(SyncStatus.UP_TO_DATE);
  },
  restartApp: () => logCall('restart'),
};
