import { log } from '../../logging/log';

const logged = new Set<string>();

/** Logs a value that was left out, once per cause: the same value comes up again with every batch. */
export function logUnwritable(error: unknown): void {
  const cause = String(error);
  if (logged.has(cause)) return;
  logged.add(cause);
  log.error(`Left out a value that cannot be serialized: ${cause}`);
}
