import type { ContactEquation } from 'cannon-es';
import type { Entity } from '#/runtime';
import { CannonComponent } from './CannonComponent';

/** Two body ids below this fit into one number. */
const ID_RANGE = 2 ** 26;

const pairKey = (a: number, b: number) => Math.min(a, b) * ID_RANGE + Math.max(a, b);

/** The pairs of bodies that touched during one step. */
export class CannonContacts {
  static readonly NONE = new CannonContacts([]);

  // Keyed by body id: the indexes of the engine's own collision matrix shift when a body leaves.
  private readonly pairs = new Set<number>();

  constructor(equations: readonly ContactEquation[]) {
    for (const { bi, bj } of equations) this.pairs.add(pairKey(bi.id, bj.id));
  }

  get(a: Entity, b: Entity): boolean {
    const first = a.tryGet(CannonComponent);
    const second = b.tryGet(CannonComponent);
    return first !== null && second !== null && this.pairs.has(pairKey(first.body.id, second.body.id));
  }

  /** Adds the body ids of every pair that the other table lacks. */
  collectBodiesMissingFrom(other: CannonContacts, ids: Set<number>): void {
    for (const key of this.pairs) {
      if (!other.pairs.has(key)) ids.add(Math.floor(key / ID_RANGE)).add(key % ID_RANGE);
    }
  }
}
