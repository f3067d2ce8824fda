/** Ring buffer of the latest log entries. */
export class Journal<Entry> {
  private readonly kept: Entry[] = [];
  /** The next write index; wraps around to the oldest entry. */
  private next = 0;

  constructor(private readonly limit: number) {}

  add(entry: Entry): void {
    this.kept[this.next] = entry;
    this.next = (this.next + 1) % this.limit;
  }

  /** Oldest first. */
  entries(): Entry[] {
    return [...this.kept.slice(this.next), ...this.kept.slice(0, this.next)];
  }
}
