const TIMEOUT_MS = 60_000;

/**
 * Runs a step that fails with `timeoutMessage` after 60 s without a call to `keepAlive`, or immediately when `outer`
 * aborts. The step's signal is then aborted, but the step is not awaited: it may never settle.
 */
export async function withWatchdog<T>(
  timeoutMessage: string,
  outer: AbortSignal | undefined,
  step: (signal: AbortSignal, keepAlive: () => void) => Promise<T>,
): Promise<T> {
  const controller = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isSettled = false;
  let cancel = () => {};
  try {
    return await new Promise<T>((resolve, reject) => {
      const stop = (message: string) => {
        reject(new Error(message));
        controller.abort();
      };
      const keepAlive = () => {
        clearTimeout(timer);
        if (isSettled) return;
        // In two steps, since a phone that was locked fires an overdue timer before it reports the progress.
        timer = setTimeout(() => {
          timer = setTimeout(() => stop(timeoutMessage), TIMEOUT_MS / 2);
        }, TIMEOUT_MS / 2);
      };
      cancel = () => stop('The upload was cancelled');
      if (outer?.aborted) return cancel();
      outer?.addEventListener('abort', cancel);
      keepAlive();
      step(controller.signal, keepAlive).then(resolve, reject);
    });
  } finally {
    isSettled = true;
    clearTimeout(timer);
    outer?.removeEventListener('abort', cancel);
  }
}
