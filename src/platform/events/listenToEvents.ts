import { keepLoading } from '#/loading/keepLoading';

interface Callbacks {
  onData(json: string): void;
  /** Called if there is no such service. */
  onUnavailable?(): void;
}

/** Subscribes to server-sent events. Returns an unsubscribe function. */
export function listenToEvents(url: string, { onData, onUnavailable }: Callbacks): () => void {
  let events: EventSource | undefined;
  let hasConnected = false;
  const connect = () =>
    new Promise<never>((_, reject) => {
      const opened = new EventSource(url);
      events = opened;
      opened.onopen = () => {
        hasConnected = true;
      };
      opened.onmessage = ({ data }) => onData(data);
      // The browser reconnects by itself, except after an error response, for example while the service restarts.
      opened.onerror = async () => {
        if (opened.readyState !== EventSource.CLOSED) return;
        reject(hasConnected ? new Error(`No events from ${url}`) : await readFailure(url));
      };
    });
  const cancel = keepLoading(connect, {
    onFailed: (_, isFinal) => isFinal && onUnavailable?.(),
  });
  return () => {
    cancel();
    events?.close();
  };
}

/** Requests the events once more for the status of the response, which `EventSource` does not report. */
async function readFailure(url: string): Promise<unknown> {
  const controller = new AbortController();
  try {
    const { ok, status, headers } = await fetch(url, { signal: controller.signal });
    const isOtherPage = ok && !headers.get('Content-Type')?.startsWith('text/event-stream');
    return Object.assign(new Error(`No events from ${url}`), { status: isOtherPage ? 404 : status });
  } catch (error) {
    return error;
  } finally {
    controller.abort();
  }
}
