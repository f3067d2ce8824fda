import { expect, test } from 'vitest';
import { CoordinateSystemComponent } from '../scene/CoordinateSystemComponent';
import { getGlobalID } from '../scene/getGlobalID';
import { Scene } from '../scene/Scene';
import { PersistenceType } from '../scene/types';
import { applyPresence } from './applyPresence';
import { snapshotSync } from './SceneSync';

test("a visitor's malformed batch neither throws nor leaves an entity that would be saved", () => {
  const visitor = 2;
  const id = getGlobalID(1, visitor, false);
  const system = new CoordinateSystemComponent({ name: 'forged' });
  new Scene()._createEntityWithIDAndOptions(id, { persistence: PersistenceType.Scene }).attach(system);
  const sync = snapshotSync([system]);
  sync.deleted.set(id, [{ toString: 1 } as unknown as string]);

  const scene = new Scene();
  applyPresence(sync, scene, [visitor]);

  expect(scene.tryGetEntityByID(id)?._isFromVisitor).toBe(true);
});
