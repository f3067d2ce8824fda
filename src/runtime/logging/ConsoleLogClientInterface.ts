import { inspect } from './inspect';
import { LoggingLevel, levelName } from './LoggingLevel';
import type { LogClient } from './types';

/** Writes to the console as it was when the client was made. */
export class ConsoleLogClientInterface implements LogClient {
  private readonly outputs = [console.log, console.log, console.warn, console.error];

  message(level: number, channel: string | undefined, message: unknown, ...extras: unknown[]): void {
    const output = this.outputs[Math.min(level, LoggingLevel.ERROR)];
    const start = `${levelName(level)}: ${channel ? `[${channel}]: ` : ''}`;
    if (typeof message === 'string') output?.(start + message, ...extras);
    else output?.(start + inspect(message));
  }
}
