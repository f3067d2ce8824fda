import { vendorCalls } from '../vendorCalls';
import type { Segment } from './types';

const logCall = vendorCalls.logger('Segment');

export const segment: Segment = {
  setup: async (_writeKey, options) => logCall('setup', options),
  identify: async (userId) => logCall('identify', userId),
  track: async (event, properties) => logCall('track', event, properties),
  screen: async (name, properties) => logCall('screen', name, properties),
  group: async (groupId) => logCall('group', groupId),
  alias: async (userId) => logCall('alias', userId),
  reset: async () => logCall('reset'),
  disable: async () => logCall('disable'),
  enable: async () => logCall('enable'),
};
