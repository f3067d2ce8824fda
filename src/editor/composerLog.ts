import { ChannelLogger } from '#/runtime';

export const composerLog = new ChannelLogger('Composer');
