/*
 * Creates the one logger instance that exports the 'brisko' channel.
 */
import { ChannelLogger } from '#/runtime';

export const gameLog = new ChannelLogger('brisko');
