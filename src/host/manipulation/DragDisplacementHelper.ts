export type PointerIdentifier = string | number;

interface Point {
  x: number;
  y: number;
}

/** Remembers where each pointer went down. */
export class DragDisplacementHelper {
  private readonly starts = new Map<PointerIdentifier, Point>();

  /** Keeps an existing start position. */
  maybeSetInitialPointer({ x, y }: Point, identifier: PointerIdentifier): void {
    if (!this.starts.has(identifier)) this.starts.set(identifier, { x, y });
  }

  /** The squared distance from the start; 0 without one. */
  getDragDispacementSq({ x, y }: Point, identifier: PointerIdentifier): number {
    const start = this.starts.get(identifier);
    return start ? (x - start.x) ** 2 + (y - start.y) ** 2 : 0;
  }

  maybeRemoveInitialPointers(kept: readonly PointerIdentifier[]): void {
    for (const identifier of this.starts.keys()) {
      if (!kept.includes(identifier)) this.starts.delete(identifier);
    }
  }
}
