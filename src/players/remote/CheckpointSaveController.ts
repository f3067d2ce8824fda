import { useEffect, useRef, useState } from 'react';
import { WebViewAppEvents } from '#/host/appEvents';
import type { CheckpointResult } from '#/runtime';
import type { InputEmitter } from '#/runtime/input/InputEmitter';
import { useStableCallback } from '#/ui/useStableCallback';

const SAVE_TIMEOUT_MS = 1000;

/** Receives no result if the page did not respond in time. */
type SavedCallback = (result?: CheckpointResult) => void;

/** Asks the viewer page to save its scene, and waits for the response. */
export function useCheckpointSaveController(emitter: InputEmitter) {
  const [isCheckpointSaveInProgress, setInProgress] = useState(false);
  const checkpointSavedCallbacks = useRef<SavedCallback[]>([]);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  useEffect(() => () => clearTimeout(timer.current), []);

  const onCheckpointSaved = useStableCallback((result?: CheckpointResult) => {
    clearTimeout(timer.current);
    setInProgress(false);
    for (const callback of checkpointSavedCallbacks.current.splice(0)) callback(result);
  });

  const triggerCheckpointSave = useStableCallback((callback?: SavedCallback, timeout?: number) => {
    setInProgress(true);
    if (callback) checkpointSavedCallbacks.current.push(callback);
    clearTimeout(timer.current);
    timer.current = setTimeout(() => onCheckpointSaved(), timeout ?? SAVE_TIMEOUT_MS);
    emitter.emit(WebViewAppEvents.LEGACY_ENABLE_UI, false);
    emitter.emit(WebViewAppEvents.SAVE_CHECKPOINT);
  });

  /** Whether a caller already waits for the running save. Unlike the state, this is true before the next render. */
  const hasPendingCallback = () => checkpointSavedCallbacks.current.length > 0;

  return { triggerCheckpointSave, onCheckpointSaved, isCheckpointSaveInProgress, hasPendingCallback };
}
