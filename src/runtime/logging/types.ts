/** Synchronously receives every message at or above the minimum level. */
export interface LogClient {
  message(level: number, channel: string | undefined, message: unknown, ...extras: unknown[]): void;
}

type Write = (channel: string | undefined, message: unknown, ...extras: unknown[]) => void;

export interface Logger extends LogClient {
  addBackend(client: LogClient): void;
  removeBackend(client: LogClient): void;
  debug: Write;
  info: Write;
  warn: Write;
  error: Write;
}
