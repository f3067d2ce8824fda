import { toJson } from './inspect';
import { LoggingLevel } from './LoggingLevel';
import type { LogClient } from './types';

interface EventLog {
  logEvent(name: string, parameters: Record<string, unknown>): unknown;
}

const MAX_LENGTH = 900;

/** Logs errors as analytics events, and warnings too in development. */
export class FireBaseLoggingClientInterface implements LogClient {
  constructor(
    private readonly analytics: EventLog,
    private readonly development: boolean,
  ) {}

  message(level: number, channel: string | undefined, message: unknown, ...extras: unknown[]): void {
    if (level < (this.development ? LoggingLevel.WARNING : LoggingLevel.ERROR)) return;
    this.send(channel, message, extras).catch(() => {
      // Logging this failure would send another event and loop.
    });
  }

  private async send(channel: string | undefined, message: unknown, extras: unknown[]): Promise<void> {
    const text = typeof message === 'string' ? (channel ?? '') + message : toJson(message);
    await this.analytics.logEvent('log_error', {
      source: 'loglevel',
      message: (text + (toJson(extras) ?? '')).slice(0, MAX_LENGTH),
      tag: 'global',
    });
  }
}
