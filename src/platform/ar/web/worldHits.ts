import type { WorldHit } from '../types';
import { type Plane, type SurfaceHit, surfaceAxes } from './Surfaces';

/** Hit type flags, best first, and the surfaces that match each. */
const HIT_TYPES: ReadonlyArray<[flag: number, fits: (plane: Plane | undefined) => boolean]> = [
  [32, (plane) => plane?.isDetected === true],
  [16, (plane) => plane?.isDetected === true],
  [8, (plane) => plane?.isDetected === true],
  [2, (plane) => plane?.anchor.props.alignment === 'horizontal'],
  [4, (plane) => plane?.anchor.props.alignment === 'vertical'],
  [1, () => true],
];

export function worldHits(hit: SurfaceHit | undefined, flags: number): WorldHit[] {
  if (!hit) return [];
  const { distance, plane } = hit;
  const worldTransform = surfaceAxes(hit.normal).setPosition(hit.point).toArray();
  return HIT_TYPES.filter(([flag, matches]) => (flags & flag) !== 0 && matches(plane)).map(([type]) =>
    type === 1 || !plane
      ? { type, worldTransform, distance }
      : { type, worldTransform, distance, anchor: { type: 'PLANE', props: plane.anchor.props } },
  );
}
