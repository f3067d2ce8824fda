import type { SpaceRow } from '../store/rows';
import type { Store } from '../store/Store';

/** Whether the viewer may edit a space's content: its scene, crop, trailer path and notes. */
export const canEditSpace = (store: Store, { creatorID }: SpaceRow, viewer: string): boolean =>
  creatorID === viewer || isEmployee(store, viewer);

const isEmployee = (store: Store, id: string): boolean =>
  store.get("SELECT 1 FROM accounts a, json_each(a.groups) g WHERE a.id = :id AND g.value = 'Employees'", {
    id,
  }) !== undefined;
