import { useSyncExternalStore } from 'react';
import { ChangeNotifier } from '#/core/ChangeNotifier';
import type { SpaceUpdate } from '#/data/schema';

interface Update<Input> {
  input: Input;
  request: AbortController;
}

/** The update of each space that is under way. */
const running = new Map<string, Update<SpaceUpdate>>();

const notifier = new ChangeNotifier();

/** Returns whether an update of the space is under way. Until it ends, it is not known what the service holds. */
export const useIsUpdating = (spaceID: string): boolean =>
  useSyncExternalStore(notifier.subscribe, () => running.has(spaceID));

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
  notifier.notify();
  try {
    await send(update.input, signal);
  } catch (error) {
    if (!signal.aborted) throw error;
  } finally {
    if (running.get(input.id) === update) running.delete(input.id);
    notifier.notify();
  }
  return !signal.aborted;
}
