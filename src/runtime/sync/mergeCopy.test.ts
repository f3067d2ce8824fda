import { Vector3 } from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { MaterialComponent } from '../render/MaterialComponent';
import { Scene } from '../scene/Scene';
import { TransformComponent } from '../scene/TransformComponent';
import { PersistenceType } from '../scene/types';
import { createSyncMessage } from '../simulation/createSyncMessage';
import { SceneSync } from '../simulation/SceneSync';
import { mergeCopy } from './mergeCopy';
import { decodeCopy } from './SceneCopy';
import { encodeScene } from './SceneStore';
import { snapshotOf } from './testing/Participant';

const ID = 1;

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

/** Records the local changes as sent edits. */
function edit(scene: Scene, change: (scene: Scene) => unknown): void {
  vi.advanceTimersByTime(1000);
  change(scene);
  const sync = new SceneSync();
  sync.addSceneDelta(scene.delta(), scene._stamps);
  createSyncMessage(sync, scene);
  scene.clean();
}

const add = (scene: Scene) =>
  scene
    .createEntityWithID(ID, { name: 'lamp', persistence: PersistenceType.Scene })
    .attach(new TransformComponent())
    .attach(MaterialComponent.createFromColor(1));
const lampIn = (scene: Scene) => scene.getEntityByID(ID);
const paint = (color: number) => (scene: Scene) =>
  lampIn(scene).get(MaterialComponent).setState({ baseColor: color });
const move = (scene: Scene) => lampIn(scene).transform().setScale(2);
const strip = (scene: Scene) => lampIn(scene).detach(MaterialComponent);
const remove = (scene: Scene) => lampIn(scene).remove();

function merge(scene: Scene, json: string) {
  const differences = mergeCopy(scene, decodeCopy(json));
  // The next batch sends them.
  scene._stamps.takeConsequences();
  return differences;
}

/** Makes a change after the device's clock has been moved. */
const atClock = (hours: number, change: (scene: Scene) => unknown) => (scene: Scene) => {
  vi.setSystemTime(Date.now() + hours * 3_600_000);
  change(scene);
};

/** Two devices edit their copies while apart. `earlier` happens first. */
test.each<[string, (scene: Scene) => unknown, (scene: Scene) => unknown, object | null]>([
  ['the later write to a component', paint(2), paint(3), { color: 3, scale: 1 }],
  ['writes to two components', paint(2), move, { color: 2, scale: 2 }],
  ['a later detachment', paint(2), strip, { color: null, scale: 1 }],
  ['a write after a detachment', strip, paint(4), { color: 4, scale: 1 }],
  ['a deletion, also of what is changed later', remove, paint(5), null],
  ['a deletion, also on a clock that is years ahead', remove, atClock(20_000, paint(6)), null],
  [
    'a write by a clock that is behind the loaded scene',
    () => {},
    atClock(-1, paint(7)),
    { color: 7, scale: 1 },
  ],
])('both copies keep %s', (_, earlier, later, expected) => {
  const [first, second] = [new Scene(), new Scene()];
  edit(first, add);
  merge(second, encodeScene(first));
  const held = second.tryGetEntityByID(ID);
  edit(first, earlier);
  edit(second, later);

  const [firstJson, secondJson] = [encodeScene(first), encodeScene(second)];
  merge(first, secondJson);
  merge(second, firstJson);
  expect(snapshotOf(first)).toEqual(snapshotOf(second));
  const lamp = first.tryGetEntityByID(ID);
  const color = lamp?.tryGet(MaterialComponent)?.state().baseColor ?? null;
  expect(lamp && { color, scale: lamp.transform().state().transform.scale.x }).toEqual(expected);
  if (lamp) expect(second.tryGetEntityByID(ID)).toBe(held);

  second.clean();
  const { taken, lacking } = merge(second, encodeScene(first));
  expect([taken, lacking, second.hasAnyDirtiness()]).toEqual([[], [], false]);
});

test('an object that was moved under a deleted one keeps the same pose in both copies', () => {
  const [first, second] = [new Scene(), new Scene()];
  edit(first, add);
  edit(first, (scene) => {
    scene
      .createEntityWithID(ID + 1, { name: 'shade', persistence: PersistenceType.Scene })
      .attach(new TransformComponent());
  });
  merge(second, encodeScene(first));
  edit(first, move);
  edit(first, (scene) =>
    scene
      .getEntityByID(ID + 1)
      .transform()
      .setParentID(ID),
  );
  edit(second, remove);

  merge(second, encodeScene(first));
  merge(first, encodeScene(second));
  merge(second, encodeScene(first));
  expect(snapshotOf(second)).toEqual(snapshotOf(first));
  expect(
    second
      .getEntityByID(ID + 1)
      .transform()
      .state(),
  ).toMatchObject({ parent: null });
});

/** Removes the first entity from a copy. */
function withoutFirst(json: string): string {
  const copy = JSON.parse(json);
  copy.data._.entities.splice(0, 2);
  return JSON.stringify(copy);
}

test.each<[string, (json: string) => string, number]>([
  ['got its deleted parent from a copy', (json) => json, 2],
  ['never had its deleted parent', withoutFirst, 1],
])('an object stays where a device has moved it that %s', (_, copyOf, scale) => {
  const [first, second, third] = [new Scene(), new Scene(), new Scene()];
  edit(first, add);
  edit(first, move);
  merge(second, encodeScene(first));
  edit(second, remove);
  edit(first, (scene) => {
    scene
      .createEntityWithID(ID + 1, { name: 'shade', persistence: PersistenceType.Scene })
      .attach(new TransformComponent({ parent: ID }));
  });
  merge(third, encodeScene(second));
  merge(third, copyOf(encodeScene(first)));
  const shadeIn = (scene: Scene) => scene.getEntityByID(ID + 1).transform();
  expect(shadeIn(third).state()).toMatchObject({ parent: null, transform: { scale: { x: scale } } });
  edit(third, (scene) => shadeIn(scene).setPosition(new Vector3(5, 0, 0)));

  merge(first, encodeScene(third));
  expect(snapshotOf(first)).toEqual(snapshotOf(third));
  expect(shadeIn(first).state()).toMatchObject({ parent: null, transform: { position: { x: 5 } } });
});

test('an object stays in place although a device that lacks its coordinate system deletes its parent', () => {
  const place = (scene: Scene, id: number, parent: number | null) => {
    const transform = TransformComponent.createFromPosition(1, 0, 0);
    scene.createEntityWithID(id, { persistence: PersistenceType.Scene }).attach(transform);
    transform.setParentID(parent);
  };
  const [system, table, cup] = [ID, ID + 1, ID + 2];
  const [phone, second, third] = [new Scene(), new Scene(), new Scene()];
  edit(phone, (scene) => {
    place(scene, system, null);
    place(scene, table, system);
  });
  const all = encodeScene(phone);
  merge(second, all);
  merge(third, withoutFirst(all));
  edit(phone, (scene) => place(scene, cup, table));
  edit(second, (scene) => scene.getEntityByID(table).remove());

  merge(third, encodeScene(second));
  merge(third, encodeScene(phone));
  merge(phone, encodeScene(third));
  merge(third, encodeScene(phone));
  for (const { _entities } of [phone, third])
    expect(_entities.get(cup)?.transform().state()).toMatchObject({
      parent: null,
      transform: { position: { x: 3 } },
    });
});

test('what a visitor has dropped with an outdated copy returns with the next one', () => {
  const scene = new Scene();
  const empty = encodeScene(scene);
  edit(scene, add);
  const current = encodeScene(scene);
  mergeCopy(scene, decodeCopy(empty), true);
  expect(scene._entities.size).toBe(0);
  merge(scene, current);
  expect(lampIn(scene).name()).toBe('lamp');
});

test('a scene that an older version of the app has stored is taken over, but for later edits', () => {
  const scene = new Scene();
  edit(scene, add);
  const stored = JSON.parse(encodeScene(scene));
  delete stored.data.stamps;
  const unrecorded = new Scene();
  merge(unrecorded, JSON.stringify(stored));
  edit(unrecorded, move);
  const { components } = stored.data._.entities[1];
  components.MaterialComponent._.baseColor = 7;
  components.TransformComponent.scale = { x: 9, y: 9, z: 9 };
  merge(unrecorded, JSON.stringify(stored));
  const lamp = lampIn(unrecorded);
  expect([lamp.get(MaterialComponent).state().baseColor, lamp.transform().state().transform.scale.x]).toEqual(
    [7, 2],
  );
});
