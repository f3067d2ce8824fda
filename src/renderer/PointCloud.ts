import { BufferAttribute, DynamicDrawUsage } from 'three';

const CAPACITY = 8192;

function attribute(array: Float32Array | Uint8Array, size: number, normalized = false): BufferAttribute {
  return new BufferAttribute(array, size, normalized).setUsage(DynamicDrawUsage);
}

/** How covered surfaces are tinted: in one colour, or by how well they are covered. */
export type CoverageTint = 'none' | 'plain' | 'graded';

/** The feature points that the camera has seen, in a ring buffer. */
export class PointCloud {
  readonly positions = attribute(new Float32Array(CAPACITY * 3), 3);
  readonly colors = attribute(new Uint8Array(CAPACITY * 3), 3, true);
  /** The time and sequence number of each point. */
  readonly births = attribute(new Float32Array(CAPACITY * 2), 2);
  /** The number of points ever added. */
  total = 0;
  /** In metres: closer points are merged. */
  spacing = 0.06;
  /** Of the surfaces on which the points lie. */
  tint: CoverageTint = 'none';
  private uploaded = 0;

  get size(): number {
    return Math.min(this.total, CAPACITY);
  }

  add(x: number, y: number, z: number, red: number, green: number, blue: number, time: number): void {
    const slot = this.total % CAPACITY;
    this.positions.setXYZ(slot, x, y, z);
    // Write the bytes directly: the setters expect normalized values.
    this.colors.array[slot * 3] = red;
    this.colors.array[slot * 3 + 1] = green;
    this.colors.array[slot * 3 + 2] = blue;
    this.births.setXY(slot, time, this.total);
    this.total++;
  }

  /** Marks the points added since the last call for upload to the GPU. */
  upload(): void {
    const added = this.total - this.uploaded;
    if (added <= 0) return;
    const from = this.uploaded % CAPACITY;
    for (const attribute of [this.positions, this.colors, this.births]) {
      const { itemSize } = attribute;
      if (from + added <= CAPACITY) attribute.addUpdateRange(from * itemSize, added * itemSize);
      attribute.needsUpdate = true;
    }
    this.uploaded = this.total;
  }

  clear(): void {
    this.total = 0;
    this.uploaded = 0;
  }
}
