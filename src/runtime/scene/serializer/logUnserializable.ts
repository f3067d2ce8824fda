import { log } from '../../logging/log';

const logged = new Set<string>();

/** Logs a skipped value once per cause, since the same value recurs in every batch. */
export function logUnserializable(error: unknown): void {
  const cause = String(error);
  if (logged.has(cause)) return;
  logged.add(cause);
  log.error(`Skipped an unserializable value: ${cause}`);
}
