import { environment } from '#/platform/environment';
import { setWarningHandler } from '#/renderer/reportWarning';
import { setCurrentLogger } from './currentLogger';
import { LoggingLevel } from './LoggingLevel';
import type { LogClient, Logger } from './types';

const { DEBUG, INFO, WARNING, ERROR, NONE } = LoggingLevel;

const LEVELS = new Map<string, number>([
  ['debug', DEBUG],
  ['info', INFO],
  ['warning', WARNING],
  ['error', ERROR],
]);

function parseLevel(level: string | number): number {
  const parsed =
    typeof level === 'string' ? (LEVELS.get(level) ?? NONE) : Math.min(Math.max(level, DEBUG), NONE);
  return environment.isDevelopment() ? parsed : Math.max(parsed, INFO);
}

/** Forwards messages at or above the minimum level to its clients, in order. */
export class Log implements Logger {
  private readonly minLevel: number;
  private clients: LogClient[];

  constructor(minLevel: string | number, clients: LogClient[]) {
    this.minLevel = parseLevel(minLevel);
    this.clients = [...clients];
  }

  addBackend(client: LogClient): void {
    this.clients = [...this.clients, client];
  }

  removeBackend(client: LogClient): void {
    this.clients = this.clients.filter((other) => other !== client);
  }

  message(level: number, channel: string | undefined, message: unknown, ...extras: unknown[]): void {
    if (level < this.minLevel) return;
    for (const client of this.clients) client.message(level, channel, message, ...extras);
  }

  debug(channel: string | undefined, message: unknown, ...extras: unknown[]): void {
    this.message(DEBUG, channel, message, ...extras);
  }

  info(channel: string | undefined, message: unknown, ...extras: unknown[]): void {
    this.message(INFO, channel, message, ...extras);
  }

  warn(channel: string | undefined, message: unknown, ...extras: unknown[]): void {
    this.message(WARNING, channel, message, ...extras);
  }

  error(channel: string | undefined, message: unknown, ...extras: unknown[]): void {
    this.message(ERROR, channel, message, ...extras);
  }
}

/** Installs a new global logger. */
export function initLogging(minLevel: string | number, clients: LogClient[]): Log {
  const logger = new Log(minLevel, clients);
  setCurrentLogger(logger);
  setWarningHandler((message, error) => logger.warn('3D', message, error));
  return logger;
}
