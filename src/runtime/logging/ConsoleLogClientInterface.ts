import { inspect } from './inspect';
import { LoggingLevel, levelName } from './LoggingLevel';
import type { LogClient } from './types';

/** Logs to the console methods captured at construction, bypassing later patches. */
export class ConsoleLogClientInterface implements LogClient {
  private readonly outputs = [console.log, console.log, console.warn, console.error];

  message(level: number, channel: string | undefined, message: unknown, ...extras: unknown[]): void {
    const output = this.outputs[Math.min(level, LoggingLevel.ERROR)];
    const prefix = `${levelName(level)}: ${channel ? `[${channel}]: ` : ''}`;
    if (typeof message === 'string') output?.(prefix + message, ...extras);
    else output?.(prefix + inspect(message));
  }
}
