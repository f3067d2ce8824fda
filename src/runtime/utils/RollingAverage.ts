/** Moving average over the most recent samples. */
export class RollingAverage {
  private readonly samples: number[];
  private next = 0;
  private total = 0;
  private count = 0;

  constructor(windowSize: number) {
    this.samples = new Array<number>(windowSize).fill(0);
  }

  record(value: number): void {
    const size = this.samples.length;
    if (size === 0) return;
    this.total += value - (this.samples[this.next] ?? 0);
    this.samples[this.next] = value;
    this.next = (this.next + 1) % size;
    this.count = Math.min(this.count + 1, size);
  }

  getAverage(): number {
    return this.count === 0 ? 0 : this.total / this.count;
  }

  reset(): void {
    this.samples.fill(0);
    this.next = 0;
    this.total = 0;
    this.count = 0;
  }
}
