import { getLogger } from './getLogger';
import { inspect } from './inspect';
import { LoggingLevel, levelName } from './LoggingLevel';
import type { LogClient } from './types';

/** Shows every log message on the debug screen. */
export class DebugScreenLogClientInterface implements LogClient {
  private readonly screen = getLogger();

  message(level: number, channel: string | undefined, message: unknown, ...extras: unknown[]): void {
    const suffix = extras.length > 0 ? `- ${extras.map(inspect).join(' - ')}` : '';
    const line = `${levelName(level)}: ${channel ? `[${channel}] ` : ''}${inspect(message)} ${suffix}`;
    const clamped = Math.min(Math.max(level, LoggingLevel.DEBUG), LoggingLevel.ERROR);
    this.screen[levelName(clamped) ?? 'error'](line);
  }
}
