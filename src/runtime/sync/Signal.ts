/** Waits for a condition without polling. Call `notify` whenever the condition may have changed. */
export class Signal {
  private readonly checks = new Set<() => void>();

  notify(): void {
    for (const check of this.checks) check();
  }

  /** Resolves as soon as the condition holds, or after the timeout. */
  waitUntil(condition: () => boolean, timeoutMs: number): Promise<void> {
    if (condition()) return Promise.resolve();
    return new Promise((resolve) => {
      const finish = () => {
        clearTimeout(timer);
        this.checks.delete(check);
        resolve();
      };
      const check = () => condition() && finish();
      const timer = setTimeout(finish, timeoutMs);
      this.checks.add(check);
    });
  }
}
