import { outsideCalls } from '../outsideCalls';
import type { Segment } from './types';

const note = outsideCalls.of('Segment');

export const segment: Segment = {
  setup: async (_writeKey, options) => note('setup', options),
  identify: async (userId) => note('identify', userId),
  track: async (event, properties) => note('track', event, properties),
  screen: async (name, properties) => note('screen', name, properties),
  group: async (groupId) => note('group', groupId),
  alias: async (userId) => note('alias', userId),
  reset: async () => note('reset'),
  disable: async () => note('disable'),
  enable: async () => note('enable'),
};
