type Listener = (url: string) => void;

/** Queues links until there is a subscriber: the user may have to sign in first. */
export class LinkQueue {
  private readonly queued = new Set<string>();
  private listener: Listener | undefined;

  push(url: string): void {
    if (this.listener) {
      this.listener(url);
      return;
    }
    // A repeated link is queued once, as the newest.
    this.queued.delete(url);
    this.queued.add(url);
  }

  /** Delivers queued links first. Returns an unsubscribe function. */
  subscribe(listener: Listener): () => void {
    this.listener = listener;
    const urls = [...this.queued];
    this.queued.clear();
    for (const url of urls) listener(url);
    return () => {
      if (this.listener === listener) this.listener = undefined;
    };
  }
}
