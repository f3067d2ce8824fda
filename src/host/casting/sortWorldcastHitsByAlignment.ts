import type { WorldcastResult } from '#/runtime';
import { WorldcastFlags } from './worldcastFlags';

type Hit = Pick<WorldcastResult, 'type' | 'distance' | 'alignment'>;

/** In metres. */
const NEAR = 0.25;
const isFeaturePoint = ({ type }: Hit) => type === WorldcastFlags.FeaturePoint;

/** Ordered from best to worst for placement. */
const RANKS: ReadonlyArray<(hit: Hit) => boolean> = [
  (hit) => isFeaturePoint(hit) && hit.distance < NEAR,
  (hit) => hit.alignment === 'Vertical',
  (hit) => hit.alignment === 'Horizontal',
  (hit) => isFeaturePoint(hit) && hit.distance >= NEAR,
  (hit) => hit.alignment === 'None' && !isFeaturePoint(hit),
];

/** Returns a new array. A feature point that lies on a plane appears twice. */
export function sortWorldcastHitsByAlignment<T extends Hit>(hits: readonly T[]): T[] {
  return RANKS.flatMap((isOfRank) => hits.filter(isOfRank));
}
