import { settleWrites } from '#/data/client/pendingWrites';
import { WebViewAppEvents } from '#/host/appEvents';
import type { LayerClientHarness } from '#/host/harness/LayerClientHarness';
import type { CheckpointResult } from '#/runtime';

/**
 * Saves a layer's scene with `saveScene`, and what its extensions save themselves, such as typed notes. Fails if any of
 * their requests does.
 */
export async function saveLayer(
  harness: LayerClientHarness,
  saveScene: () => Promise<CheckpointResult> | undefined,
): Promise<CheckpointResult> {
  const api = harness.uapi();
  if (!api) return 'skipped';
  const { result, hasFailed } = await settleWrites(api.graphQLClient, async () => {
    // Not through the harness, which does not pass inputs on to a paused layer.
    api.inputEmitter.emit(WebViewAppEvents.SAVE_CHECKPOINT);
    return (await saveScene()) ?? 'skipped';
  });
  return hasFailed ? 'failed' : result;
}
