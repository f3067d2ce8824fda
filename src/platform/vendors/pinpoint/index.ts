import { outsideCalls } from '../outsideCalls';
import type { Pinpoint } from './types';

const note = outsideCalls.of('Pinpoint');

export const pinpoint: Pinpoint = {
  configure: ({ endpoint }) =>
    note('configure', { channelType: endpoint.channelType, userId: endpoint.userId }),
  record: async ({ name, attributes, metrics }) => note('record', name, attributes, metrics),
  updateEndpoint: async () => note('update endpoint'),
  configurePush: () => note('configure push'),
};
