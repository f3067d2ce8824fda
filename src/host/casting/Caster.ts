import type { Ray, ScreenPoint } from '#/runtime';
import type { RaycastHitInterface } from '../types';
import type { RaycastParams } from './RaycastParams';

/** What layers cast with. Without parameters, everything that can be hit is looked for. */
export interface Caster {
  cast(point: ScreenPoint, callback: (hits: RaycastHitInterface[]) => void, params?: RaycastParams): void;
  castWithRay(ray: Ray, callback: (hits: RaycastHitInterface[]) => void, params?: RaycastParams): void;
}
