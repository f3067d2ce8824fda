import { keepLoading } from '#/renderer/keepLoading';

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
      opened.onerror = () => {
        if (opened.readyState === EventSource.CLOSED) reject(new Error(`No events from ${url}`));
      };
    });
  const cancel = keepLoading(connect, {
    onFailed: (_, isFinal) => isFinal && onUnavailable?.(),
    isFinal: () => !hasConnected,
  });
  return () => {
    cancel();
    events?.close();
  };
}
