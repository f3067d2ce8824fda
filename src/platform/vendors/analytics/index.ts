import { vendorCalls } from '../vendorCalls';
import type { Analytics } from './types';

const logCall = vendorCalls.logger('Analytics');

export const analytics: Analytics = {
  logEvent: async (name, parameters) => logCall('event', name, parameters),
  setCurrentScreen: async (name) => logCall('screen', name),
  setUserId: async (id) => logCall('user', id),
  setUserProperty: async (name, value) => logCall('user property', name, value),
};
