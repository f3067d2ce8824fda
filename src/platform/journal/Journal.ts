/** Keeps the latest entries of something that never ends, for a person to look at. */
export class Journal<Entry> {
  private readonly kept: Entry[] = [];

  constructor(private readonly limit: number) {}

  add(entry: Entry): void {
    if (this.kept.length === this.limit) this.kept.shift();
    this.kept.push(entry);
  }

  /** Oldest first. */
  entries(): Entry[] {
    return [...this.kept];
  }
}
