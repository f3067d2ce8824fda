/*
 * Answers both kinds of cast with an empty list, calling back before the cast returns, so that
 * callers can proceed.
 */
import type { Ray, ScreenPoint } from '#/runtime';
import type { Caster } from '../casting/Caster';
import type { GenericCasterHit } from '../casting/GenericCasterHit';

type Callback = (hits: GenericCasterHit[]) => void;

/** Never hits anything. */
export class MockRaycaster implements Caster {
  cast(_point: ScreenPoint, callback: Callback): void {
    callback([]);
  }

  castWithRay(_ray: Ray, callback: Callback): void {
    callback([]);
  }
}
