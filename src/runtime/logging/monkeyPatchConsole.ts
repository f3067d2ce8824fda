import { LoggingLevel } from './LoggingLevel';
import type { LogClient } from './types';

/** Sends what is written to the console to a logger instead. Make a console client before, or it writes to itself. */
export function monkeyPatchConsole(logger: LogClient): void {
  const forward =
    (level: number) =>
    (message?: unknown, ...extras: unknown[]) =>
      logger.message(level, undefined, message, ...extras);
  console.debug = forward(LoggingLevel.DEBUG);
  console.info = forward(LoggingLevel.INFO);
  console.warn = forward(LoggingLevel.WARNING);
  console.error = forward(LoggingLevel.ERROR);
}
