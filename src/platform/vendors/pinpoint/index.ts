import { vendorCalls } from '../vendorCalls';
import type { Pinpoint } from './types';

const logCall = vendorCalls.logger('Pinpoint');

export const pinpoint: Pinpoint = {
  configure: ({ endpoint }) =>
    logCall('configure', { channelType: endpoint.channelType, userId: endpoint.userId }),
  record: async ({ name, attributes, metrics }) => logCall('record', name, attributes, metrics),
  updateEndpoint: async () => logCall('update endpoint'),
  configurePush: () => logCall('configure push'),
};
