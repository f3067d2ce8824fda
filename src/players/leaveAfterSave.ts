import { alerts } from '#/platform/alerts';
import type { CheckpointResult } from '#/runtime';

/** How long a player waits for a save before it asks whether to leave without it. */
export const LEAVE_TIMEOUT_MS = 10_000;

/** Calls `leave` if the save succeeded. If it failed or timed out (no result), lets the user choose to stay. */
export function leaveAfterSave(result: CheckpointResult | undefined, leave: () => void): void {
  if (result === 'saved' || result === 'skipped') {
    leave();
    return;
  }
  alerts.show(
    'Your changes are not saved',
    'Check your connection and try again. If you leave now, they are lost.',
    [
      { text: 'Stay', style: 'cancel' },
      { text: 'Leave', style: 'destructive', onPress: leave },
    ],
  );
}
