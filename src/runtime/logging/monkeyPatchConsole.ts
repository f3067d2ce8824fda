import { LoggingLevel } from './LoggingLevel';
import type { LogClient } from './types';

/** Redirects console output to a logger. Create the console client first to avoid recursion. */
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
