import type { EntityID } from '../scene/types';

/** What an action overwrites: the owner, a component (by class name), or the whole entity. */
export interface EntityWrite {
  id: EntityID;
  field: string;
}

export const OWNER = '#owner';
export const WHOLE_ENTITY = '*';

const REQUEST_OWNERSHIP = 'LAYER_SIMULATOR_REQUEST_ENTITY_OWNERSHIP';

/**
 * Actions that overwrite part of one entity regardless of its previous value. They are idempotent, and the later of two
 * wins. The editor and the host register their handlers.
 */
const ENTITY_ACTIONS = new Map<string, { field: string; idKey?: string }>([
  [REQUEST_OWNERSHIP, { field: OWNER }],
  ['SET_ENTITY_TRANSFORM', { field: 'TransformComponent', idKey: 'id' }],
  ['REQUEST_DELETE', { field: WHOLE_ENTITY, idKey: 'entityID' }],
]);

/** Returns null for any other action. */
export function entityWriteOf(action: string, payload: unknown): EntityWrite | null {
  const entry = ENTITY_ACTIONS.get(action);
  if (!entry) return null;
  const id: unknown = entry.idKey ? Object(payload)[entry.idKey] : payload;
  return typeof id === 'number' ? { id, field: entry.field } : null;
}
