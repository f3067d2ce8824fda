import { Vector3 } from '#/runtime';

/** The mean of the latest positions. */
export class PositionAverage {
  readonly mean = new Vector3();
  private readonly samples: Vector3[];
  private taken = 0;

  constructor(size: number) {
    this.samples = Array.from({ length: size }, () => new Vector3());
  }

  reset(): void {
    this.taken = 0;
  }

  /** Returns `mean`. It is summed anew each time: the rounding of a running sum would move a resting pointer. */
  record(position: Vector3): Vector3 {
    const { samples, mean } = this;
    samples[this.taken++ % samples.length]?.copy(position);
    const count = Math.min(this.taken, samples.length);
    mean.set(0, 0, 0);
    for (let i = 0; i < count; i++) mean.add(samples[i] as Vector3);
    return mean.divideScalar(count);
  }
}
