import { ChannelLogger } from '#/runtime/logging/log';

export const log = new ChannelLogger('Viewer');
