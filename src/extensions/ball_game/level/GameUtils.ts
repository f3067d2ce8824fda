import { type Entity, MaterialComponent, SphereGeometryComponent, VisibleComponent } from '#/runtime';
import type { GameLevel } from './GameLevel';

export const GameUtils = {
  /** Draws a sphere collider, if the configuration enables it. */
  maybeAddColliderVisual(
    { config, playAPI: { entityCache } }: GameLevel,
    entity: Entity,
    radius: number,
  ): void {
    if (!config.debug.showColliders) return;
    entityCache.attachComponentOrSetState(entity, SphereGeometryComponent, {
      radius,
      widthSegments: 10,
      heightSegments: 10,
    });
    // Without this component the pool could not hide the sphere.
    entityCache.attachComponentOrSetState(entity, VisibleComponent, { visible: true });
    if (entity.has(MaterialComponent)) return;
    entity.attach(
      new MaterialComponent({ type: 'PHYSICAL', baseColor: 0xffffff, transparent: true, opacity: 0.5 }),
    );
  },
};
