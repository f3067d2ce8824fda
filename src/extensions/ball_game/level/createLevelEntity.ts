import { ManipulationExcluderComponent } from '#/editor/contract/ManipulationExcluderComponent';
import {
  type Entity,
  GLTFModelComponent,
  Transform,
  TransformComponent,
  type Vector3,
  VisibleComponent,
} from '#/runtime';
import type { GameLevel } from './GameLevel';

/** Takes an entity from the pool and makes it part of the level, with an identity transform. */
export function createLevelEntity(
  level: GameLevel,
  parent: Entity | null,
  name: string,
  groupID: string,
): Entity {
  const { entityCache } = level.playAPI;
  const entity = entityCache.createOrGetExistingEntity(groupID);
  entity.setName(name);
  entityCache.attachComponentOrSetState(entity, level.tag);
  entityCache.attachComponentOrSetState(entity, ManipulationExcluderComponent);
  entityCache.attachComponentOrSetState(entity, TransformComponent, {
    parent: parent?.id() ?? null,
    transform: new Transform(),
  });
  return entity;
}

/** The scale is the model's own, so it does not apply to the entity's children. */
export function setModel(
  level: GameLevel,
  entity: Entity,
  uri: string,
  scale: Vector3,
  visible = true,
): void {
  const { entityCache } = level.playAPI;
  entityCache.attachComponentOrSetState(entity, GLTFModelComponent, { uri, scale });
  entityCache.attachComponentOrSetState(entity, VisibleComponent, { visible });
}
