import type { WorldcastResult } from '#/runtime';
import { WorldcastFlags } from './worldcastFlags';

type Hit = Pick<WorldcastResult, 'type' | 'distance' | 'alignment'>;

/** In metres. */
const NEAR = 0.25;
const isFeaturePoint = ({ type }: Hit) => type === WorldcastFlags.FeaturePoint;

/** The best for placing something come first. */
const RANKS: ReadonlyArray<(hit: Hit) => boolean> = [
  (hit) => isFeaturePoint(hit) && hit.distance < NEAR,
  (hit) => hit.alignment === 'Vertical',
  (hit) => hit.alignment === 'Horizontal',
  (hit) => isFeaturePoint(hit) && hit.distance >= NEAR,
  (hit) => hit.alignment === 'None' && !isFeaturePoint(hit),
];

/** A new list. A feature point that lies on a plane stands in it twice. */
export function sortWorldcastHitsByAlignment<T extends Hit>(hits: readonly T[]): T[] {
  return RANKS.flatMap((isOfRank) => hits.filter(isOfRank));
}
