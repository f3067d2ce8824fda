import { outsideCalls } from '../outsideCalls';
import type { Analytics } from './types';

const note = outsideCalls.of('Analytics');

export const analytics: Analytics = {
  logEvent: async (name, parameters) => note('event', name, parameters),
  setCurrentScreen: async (name) => note('screen', name),
  setUserId: async (id) => note('user', id),
  setUserProperty: async (name, value) => note('user property', name, value),
};
