type Follower = (url: string) => void;

/** Queues links until there is a subscriber: the user may have to sign in first. */
export class WaitingLinks {
  private readonly waiting = new Set<string>();
  private follower: Follower | undefined;

  arrive(url: string): void {
    if (this.follower) {
      this.follower(url);
      return;
    }
    // A repeated link is queued once, as the newest.
    this.waiting.delete(url);
    this.waiting.add(url);
  }

  /** Delivers queued links first. Returns an unsubscribe function. */
  follow(follower: Follower): () => void {
    this.follower = follower;
    const urls = [...this.waiting];
    this.waiting.clear();
    for (const url of urls) follower(url);
    return () => {
      if (this.follower === follower) this.follower = undefined;
    };
  }
}
