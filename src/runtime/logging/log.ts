import { getKzLogger } from './currentLogger';

/** Logs all messages to one channel. */
export class ChannelLogger {
  readonly _channel: string;

  constructor(channel?: string) {
    this._channel = channel || 'global';
  }

  // Resolves the current logger per call, since channel loggers are created before logging is set up.

  debug(message: unknown, ...extras: unknown[]): void {
    getKzLogger().debug(this._channel, message, ...extras);
  }

  info(message: unknown, ...extras: unknown[]): void {
    getKzLogger().info(this._channel, message, ...extras);
  }

  warn(message: unknown, ...extras: unknown[]): void {
    getKzLogger().warn(this._channel, message, ...extras);
  }

  error(message: unknown, ...extras: unknown[]): void {
    getKzLogger().error(this._channel, message, ...extras);
  }
}

/** The runtime's own channel. */
export const log = new ChannelLogger('Nimbrel');
