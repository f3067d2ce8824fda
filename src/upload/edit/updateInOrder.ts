import type { SpaceUpdate } from '#/data/schema';

interface Update<Input> {
  input: Input;
  request: AbortController;
}

/** The update of each space that is under way. */
const running = new Map<string, Update<SpaceUpdate>>();

/**
 * Sends an update in place of one of the same space that is still under way, and takes over its changes: arriving late,
 * the older one could undo the newer. Resolves to false if the update was itself replaced.
 */
export async function updateInOrder<Input extends SpaceUpdate>(
  input: Input,
  send: (input: Input, signal: AbortSignal) => Promise<unknown>,
): Promise<boolean> {
  const older = running.get(input.id);
  older?.request.abort();
  const update = { input: { ...older?.input, ...input }, request: new AbortController() };
  const { signal } = update.request;
  running.set(input.id, update);
  try {
    await send(update.input, signal);
  } catch (error) {
    if (!signal.aborted) throw error;
  } finally {
    if (running.get(input.id) === update) running.delete(input.id);
  }
  return !signal.aborted;
}
