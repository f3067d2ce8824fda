/** Ring buffer of the latest log entries. */
export class Journal<Entry> {
  private readonly buffer: Entry[] = [];
  /** The next write index; wraps around to the oldest entry. */
  private next = 0;

  constructor(private readonly limit: number) {}

  add(entry: Entry): void {
    this.buffer[this.next] = entry;
    this.next = (this.next + 1) % this.limit;
  }

  /** Oldest first. */
  entries(): Entry[] {
    return [...this.buffer.slice(this.next), ...this.buffer.slice(0, this.next)];
  }
}
