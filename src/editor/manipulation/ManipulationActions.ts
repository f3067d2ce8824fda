import { type EntityID, makeAction, type Transform } from '#/runtime';

export const ManipulationActions = {
  /** Moves an entity whose transform is not synchronized, on every device of the room. */
  SET_ENTITY_TRANSFORM: makeAction('SET_ENTITY_TRANSFORM'),
} as const;

export interface SetEntityTransformPayload {
  id: EntityID;
  /** Relative to the entity's parent. */
  transform?: Transform;
}
