import { OxlError } from '../errors/OxlError';

/** A binary heap ordered by `compare`. */
export class Heap<T> {
  /** The children of slot i are the slots 2i + 1 and 2i + 2. Slots from `size` on are empty. */
  private slots: (T | undefined)[] = [];
  private size = 0;

  constructor(
    /** Whether a belongs nearer the top than b. */
    private readonly compare: (a: T, b: T) => boolean,
    private readonly allocationFactor = 1.5,
  ) {}

  count(): number {
    return this.size;
  }

  tryPeek(): T | undefined {
    return this.slots[0];
  }

  peek(): T {
    if (this.size === 0) throw new OxlError('[Heap], Cannot peek, heap is empty');
    return this.slots[0] as T;
  }

  push(element: T): void {
    if (this.size === this.slots.length) {
      this.slots.length += Math.max(1, Math.ceil(this.size * this.allocationFactor));
    }
    let slot = this.size++;
    this.slots[slot] = element;
    while (slot > 0) {
      const parent = (slot - 1) >> 1;
      if (!this.compare(element, this.slots[parent] as T)) break;
      this.swap(slot, parent);
      slot = parent;
    }
  }

  pushAll(elements: Iterable<T>): void {
    for (const element of elements) this.push(element);
  }

  tryPop(): T | undefined {
    if (this.size === 0) return undefined;
    const top = this.slots[0];
    const last = this.takeLast();
    if (this.size === 0) return top;

    let slot = 0;
    this.slots[0] = last;
    for (let child = 1; child < this.size; child = 2 * slot + 1) {
      const right = child + 1;
      if (right < this.size && this.compare(this.slots[right] as T, this.slots[child] as T)) child = right;
      if (!this.compare(this.slots[child] as T, last)) break;
      this.swap(slot, child);
      slot = child;
    }
    return top;
  }

  pop(): T {
    if (this.size === 0) throw new OxlError('[Heap], Could not pop, heap is empty');
    return this.tryPop() as T;
  }

  /** Pops elements while the predicate holds for the top one. */
  popWhile(predicate: (element: T) => boolean, consume: (element: T) => void): void {
    while (this.size > 0 && predicate(this.slots[0] as T)) consume(this.pop());
  }

  /** Removes all elements for which the predicate holds, wherever they are. */
  popWhere(predicate: (element: T) => boolean): T[] {
    const taken: T[] = [];
    for (let slot = 0; slot < this.size; ) {
      const element = this.slots[slot] as T;
      if (!predicate(element)) {
        slot++;
        continue;
      }
      taken.push(element);
      const last = this.takeLast();
      if (slot < this.size) this.slots[slot] = last;
    }
    if (taken.length > 0) {
      const rest = this.slots.slice(0, this.size) as T[];
      this.slots.fill(undefined, 0, this.size);
      this.size = 0;
      this.pushAll(rest);
    }
    return taken;
  }

  /** Empties the heap and returns its backing array in heap order, including trailing empty slots. */
  clear(): (T | undefined)[] {
    const slots = this.slots;
    this.slots = [];
    this.size = 0;
    return slots;
  }

  private takeLast(): T {
    const last = this.slots[--this.size] as T;
    this.slots[this.size] = undefined;
    return last;
  }

  private swap(a: number, b: number): void {
    const element = this.slots[a];
    this.slots[a] = this.slots[b];
    this.slots[b] = element;
  }
}
