/** The array is compacted once this many dequeued slots have accumulated. */
const COMPACT_THRESHOLD = 1024;

/** A FIFO queue. */
export class Queue<T> {
  private items: Array<T | undefined> = [];
  private front = 0;

  enqueue(item: T): void {
    this.items.push(item);
  }

  dequeue(): T | undefined {
    if (this.empty()) return undefined;
    const item = this.items[this.front];
    this.items[this.front++] = undefined;
    if (this.empty()) {
      this.items.length = 0;
      this.front = 0;
    } else if (this.front > COMPACT_THRESHOLD && this.front * 2 > this.items.length) {
      this.items.splice(0, this.front);
      this.front = 0;
    }
    return item;
  }

  peek(): T | undefined {
    return this.items[this.front];
  }

  /** Returns the items from front to back. */
  toArray(): T[] {
    return this.items.slice(this.front) as T[];
  }

  size(): number {
    return this.items.length - this.front;
  }

  empty(): boolean {
    return this.front === this.items.length;
  }
}
