import { Vector2 } from '#/runtime';

/** The latest positions of a drag, in a ring that grows up to `limit` and reuses its entries. */
export class DragHistory {
  limit = 0;
  private readonly ring: Vector2[] = [];
  private newest = -1;
  private count = 0;

  clear(): void {
    this.count = 0;
  }

  record(position: Vector2): void {
    const { ring, limit } = this;
    if (limit === 0) return;
    if (this.count === ring.length && ring.length < limit) ring.splice(this.newest + 1, 0, new Vector2());
    this.count = Math.min(this.count + 1, limit);
    this.newest = this.wrap(this.newest + 1);
    ring[this.newest]?.copy(position);
  }

  /** The offset to `position` from the sample `period` places before the newest, or from the oldest one. */
  displacement(period: number, position: Vector2, out: Vector2): Vector2 {
    const back = Math.min(period, this.count - 1);
    const sample = back > 0 && this.ring[this.wrap(this.newest - back)];
    return sample ? out.subVectors(position, sample) : out.set(0, 0);
  }

  private wrap(index: number): number {
    const { length } = this.ring;
    if (index < -length || index >= 2 * length) {
      throw new Error(
        '[DragGestureManager] history index should never be 2x the length of the history array',
      );
    }
    return (index + length) % length;
  }
}
