import type { Ray, ScreenPoint } from '#/runtime';
import type { RaycastHitInterface } from '../types';
import type { RaycastParams } from './RaycastParams';

/** The raycaster that layers use. Without `params`, it tests every type of target. */
export interface Caster {
  cast(point: ScreenPoint, callback: (hits: RaycastHitInterface[]) => void, params?: RaycastParams): void;
  castWithRay(ray: Ray, callback: (hits: RaycastHitInterface[]) => void, params?: RaycastParams): void;
}
