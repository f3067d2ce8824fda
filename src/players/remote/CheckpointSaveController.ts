import { useEffect, useRef, useState } from 'react';
import { WebViewAppEvents } from '#/host/appEvents';
import type { CheckpointResult } from '#/runtime';
import type { InputEmitter } from '#/runtime/input/InputEmitter';
import { useStableCallback } from '#/ui/useStableCallback';

const SAVE_TIMEOUT_MS = 1000;

/** Receives no result if the page did not respond in time. */
type SavedCallback = (result?: CheckpointResult) => void;

interface SaveRequest {
  callback?: SavedCallback;
  timer?: ReturnType<typeof setTimeout>;
}

/** Asks the viewer page to save its scene, and waits for the response. */
export function useCheckpointSaveController(emitter: InputEmitter) {
  const [isCheckpointSaveInProgress, setInProgress] = useState(false);
  const running = useRef(new Set<SaveRequest>());
  /**
   * The requests to which the page has not responded, oldest first. One that has timed out stays: its response says
   * nothing about the edits that a later request has to save.
   */
  const unanswered = useRef<SaveRequest[]>([]);

  useEffect(() => {
    const requests = running.current;
    return () => {
      for (const { timer } of requests) clearTimeout(timer);
    };
  }, []);

  const finish = useStableCallback((request: SaveRequest, result?: CheckpointResult) => {
    if (!running.current.delete(request)) return;
    clearTimeout(request.timer);
    setInProgress(running.current.size > 0);
    request.callback?.(result);
  });

  const onCheckpointSaved = useStableCallback((result: CheckpointResult) => {
    const request = unanswered.current.shift();
    if (request) finish(request, result);
  });

  /** A page that loads anew does not respond to earlier requests. */
  const onPageLoaded = useStableCallback(() => {
    unanswered.current = [];
  });

  const triggerCheckpointSave = useStableCallback((callback?: SavedCallback, timeout?: number) => {
    const request: SaveRequest = { callback };
    request.timer = setTimeout(() => finish(request), timeout ?? SAVE_TIMEOUT_MS);
    running.current.add(request);
    unanswered.current.push(request);
    setInProgress(true);
    emitter.emit(WebViewAppEvents.LEGACY_ENABLE_UI, false);
    emitter.emit(WebViewAppEvents.SAVE_CHECKPOINT);
  });

  /** Whether a caller already waits for the running save. Unlike the state, this is true before the next render. */
  const hasPendingCallback = () => [...running.current].some(({ callback }) => callback !== undefined);

  return {
    triggerCheckpointSave,
    onCheckpointSaved,
    onPageLoaded,
    isCheckpointSaveInProgress,
    hasPendingCallback,
  };
}
