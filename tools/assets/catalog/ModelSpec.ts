import type { Item } from '../kit/motion';
import type { View } from '../output/HeadlessRenderer';

/** A catalog model. It is built facing +Z in any unit, then scaled and stood on y = 0. */
export interface ModelSpec {
  /** The largest extent in metres. */
  size: number;
  /** The length of the idle clip. */
  seconds?: number;
  build(): Item;
  /** The thumbnail's point of view. */
  view?: View;
  /** What the thumbnail shows where the whole model would be too fine to read. */
  closeUp?(): Item;
}

/** The models of a category by their titles. */
export type ModelSpecs = Record<string, ModelSpec>;
