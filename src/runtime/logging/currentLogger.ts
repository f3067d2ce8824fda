import type { Logger } from './types';

/** No-op logger, used until logging is set up. @public */
export class DisabledLog implements Logger {
  addBackend(): void {}
  removeBackend(): void {}
  message(): void {}
  debug(): void {}
  info(): void {}
  warn(): void {}
  error(): void {}
}

let current: Logger = new DisabledLog();

/** Returns the global logger. */
export function getKzLogger(): Logger {
  return current;
}

export function setCurrentLogger(logger: Logger): void {
  current = logger;
}
