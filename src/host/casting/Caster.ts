import type { Ray, ScreenPoint } from '#/runtime';
import type { RaycastHitInterface } from '../types';
import type { RaycastParams } from './RaycastParams';

/** The ray caster that layers use. Without parameters, it tests every kind of target. */
export interface Caster {
  cast(point: ScreenPoint, callback: (hits: RaycastHitInterface[]) => void, params?: RaycastParams): void;
  castWithRay(ray: Ray, callback: (hits: RaycastHitInterface[]) => void, params?: RaycastParams): void;
}
