/*
 * Runs a real scene with a small test component and checks ids, storage, per-frame change
 * tracking, iteration, coordinate system lookup, error messages and cloning. Every test starts
 * with an empty scene, so the expected ids count up from 1 in creation order. Storage is tested by
 * a round trip through JSON. The delta tests call `clean` to end a frame, so that only later
 * changes are counted.
 */
import { beforeEach, expect, test } from 'vitest';
import { Component } from './Component';
import { CoordinateSystemComponent } from './CoordinateSystemComponent';
import { registerComponent } from './componentSerializer';
import type { Entity } from './Entity';
import { getGlobalID } from './getGlobalID';
import { Scene } from './Scene';
import { JsonDeserializer } from './serializer/JsonDeserializer';
import { JsonSerializer } from './serializer/JsonSerializer';
import { TransformComponent } from './TransformComponent';
import { PersistenceType } from './types';

class Lamp extends Component<{ color: number; label?: string }> {
  static readonly className = 'Lamp';
}
registerComponent(Lamp);

/**
 * Returns a new instance on each call, because a component can be attached to only one entity at a
 * time.
 */
const lamp = (color = 1) => new Lamp({ color });
const serialize = (scene: Scene) => {
  const serializer = new JsonSerializer();
  serializer.serializeNonPrimitive('_', scene);
  return serializer.encode();
};
/**
 * Uses the same key `_` as `serialize`. With a `target`, the data is read into that scene instead
 * of a new one.
 */
const deserialize = (json: string, target?: Scene) => {
  const deserializer = new JsonDeserializer();
  deserializer.decode(json);
  return { scene: deserializer.deserializeNonPrimitive('_', Scene, target), errors: deserializer.errors };
};

let scene: Scene;
beforeEach(() => {
  scene = new Scene();
});

test('ids contain the actor number and skip ids in use', () => {
  expect([scene.allocateEntityID(), scene.allocateEntityID()]).toEqual([1, 2]);
  scene._setActorNumber(3);
  // The actor number fills the bits from 16 up, while the counter below simply continues after 1
  // and 2: 3 * 65536 + 3 = 196611.
  expect(scene.allocateEntityID()).toBe(3 * 65536 + 3);
  const existing = scene.createEntityWithID(getGlobalID(1, 3, false));
  // At the end of the 16-bit range the counter starts again. Number 1 is taken by `existing`, so
  // the next free one is 2.
  scene._idAutoincrement = 65535;
  expect(scene.allocateEntityID()).toBe(getGlobalID(2, 3, false));

  expect(() => scene.createEntityWithID(existing.id())).toThrow('in use');
  expect(() => scene.createEntityWithID(getGlobalID(1, 3, true))).toThrow('allocateEntityID');
  // 32767 is 0x7fff, and the third argument sets the top bit above it, giving 0xffff. The id stays
  // a positive number.
  expect(getGlobalID(1, 32767, true)).toBe(0xffff0001);
  // The id was made for actor 7, but the owner is the device that creates the entity, here actor
  // 3.
  expect(scene.createEntityWithID(getGlobalID(9, 7, false)).owner()).toBe(3);
});

test('a stored scene contains only persistent entities and components', () => {
  scene._setActorNumber(5);
  const { None, Actor, Scene: Always } = PersistenceType;
  // Not stored although its lamp is synchronized, since the persistence is `None`.
  scene.createEntity({ persistence: None }).attachSynced(lamp());
  // `Actor` alone is not enough either: this lamp is not synchronized, so the entity is left out,
  // unlike the avatar below.
  scene.createEntity({ persistence: Actor }).attach(lamp());
  const avatar = scene.createEntity({ name: 'two words', persistence: Actor }).attachSynced(lamp(2));
  const parent = scene
    .createEntity({ persistence: Always })
    .attach(TransformComponent.createFromPosition(0, 2, 0));
  const child = scene
    .createEntity({ persistence: Always })
    .attach(new TransformComponent({ parent: parent.id() }))
    .attachSyncedNonpersist(lamp());
  scene._time = 12.5;

  const { scene: stored, errors } = deserialize(serialize(scene));
  expect(errors).toEqual([]);
  expect([...stored._entities.keys()]).toEqual([avatar.id(), parent.id(), child.id()]);
  // Five entities were created and the last stored one has number 5, so the counter goes on at 6.
  // The new scene has not taken over actor number 5, which would have put the id above 65536.
  expect([stored.allocateEntityID(), stored.time()]).toEqual([6, 12.5]);
  const storedAvatar = stored.getEntityByID(avatar.id());
  expect(storedAvatar.toJSON()).toEqual(avatar.toJSON());
  expect(storedAvatar.get(Lamp).state()).toEqual({ color: 2 });
  // The child itself is stored, but its lamp is not persisted and is left out.
  expect(stored.getEntityByID(child.id()).has(Lamp)).toBe(false);
  expect(stored.getEntityByID(parent.id()).transform().childCount()).toBe(1);
  // Counts components: the avatar's lamp and the two transforms. Loaded components are reported as
  // new.
  expect(stored.delta().toString()).toBe('new(3), dirty(0), deleted(0)');
  expect(stored.hasPersistentDirtiness()).toBe(true);
});

test('deserializing into a scene replaces entities with the same id', () => {
  scene.createEntity({ name: 'stored', persistence: PersistenceType.Scene }).attach(lamp());
  const json = serialize(scene);
  const before = scene.getEntityByID(1);
  deserialize(json, scene);
  expect(scene.getEntityByID(1)).not.toBe(before);
  expect([scene._entities.size, scene.componentCount(Lamp)]).toEqual([1, 1]);
  // The replaced object is no longer in the scene, although another entity now has its id.
  expect(scene.tryRemoveEntity(before)).toBe(false);
});

test('an unknown class in a stored scene is reported', () => {
  scene.createEntity({ persistence: PersistenceType.Scene }).attach(lamp()).attach(new TransformComponent());
  // `constructor` is a name that an ordinary object inherits, so a careless lookup would find
  // something. The error is collected instead of thrown, and the transform next to it still loads.
  const { scene: stored, errors } = deserialize(serialize(scene).replace('"Lamp"', '"constructor"'));
  expect(errors).toHaveLength(1);
  expect(Object.keys(stored.getEntityByID(1).components())).toEqual(['TransformComponent']);
  expect(stored.getEntityByID(1).tryGetComponentByName('constructor')).toBe(null);
});

test('reads a scene saved before entities had owners', () => {
  scene.createEntity().attach(lamp());
  // Format version 2 has neither persistence nor owner, so the reader has to fill in both.
  const serializer = new JsonSerializer(2);
  serializer.serializeNonPrimitive('_', scene);
  const entity = deserialize(serializer.encode()).scene.getEntityByID(1);
  expect([entity.persistence(), entity.owner()]).toEqual([PersistenceType.Scene, null]);
});

// Each row gives a change, the expected delta and the ids of the entities that lost a component.
// What counts is the net result per entity and class, not per instance: putting a different lamp
// in place of the old one is one dirty component. A move to entity 2 is a removal from entity 1
// plus a new component, and moving back leaves just one dirty component.
test.each<[string, (entity: Entity, attached: Lamp) => void, string, number[]]>([
  [
    'attached and detached',
    (e) => [e.attach(new TransformComponent()), e.detach(TransformComponent)],
    'new(0), dirty(0), deleted(0)',
    [],
  ],
  [
    'changed twice',
    (_, l) => [2, 3].forEach((color) => void l.setState({ color })),
    'new(0), dirty(1), deleted(0)',
    [],
  ],
  ['set to its current value', (_, l) => l.setState({ color: 1 }), 'new(0), dirty(0), deleted(0)', []],
  [
    'changed, then detached',
    (_, l) => [l.getMutableState(), l.detach()],
    'new(0), dirty(0), deleted(1)',
    [1],
  ],
  ['detached and attached', (e, l) => [l.detach(), e.attach(l)], 'new(0), dirty(1), deleted(0)', []],
  ['replaced', (e, l) => [l.detach(), e.attach(lamp(2))], 'new(0), dirty(1), deleted(0)', []],
  [
    'replaced, then detached',
    (e, l) => [l.detach(), e.attach(lamp(2)), e.detach(Lamp)],
    'new(0), dirty(0), deleted(1)',
    [1],
  ],
  [
    'moved to another entity',
    (e, l) => [l.detach(), e.scene().getEntityByID(2).attach(l)],
    'new(1), dirty(0), deleted(1)',
    [1],
  ],
  [
    'moved to another entity and back',
    (e, l) => [l.detach(), e.scene().getEntityByID(2).attach(l), l.detach(), e.attach(l)],
    'new(0), dirty(1), deleted(0)',
    [],
  ],
])('in one frame: %s', (_, change, delta, deletedIDs) => {
  const entity = scene.createEntity().attach(lamp());
  scene.createEntity();
  // Ends the frame of the setup, so the lamp of entity 1 counts as existing. Entity 2 is the empty
  // target of the moves.
  scene.clean();
  change(entity, entity.get(Lamp));
  expect(scene.delta().toString()).toBe(delta);
  const contexts: number[] = [];
  scene.delta().forEachDeletedContext(({ entityID }) => contexts.push(entityID));
  expect(contexts).toEqual(deletedIDs);
});

test('a component reattached in a later frame is reported only as new', () => {
  const entity = scene.createEntity().attach(lamp());
  scene.clean();
  const [component] = [entity.detach(Lamp)];
  // The removal belongs to the frame that ends here. The next attach therefore cannot cancel it
  // and is reported as new.
  scene.clean();
  entity.attach(component);
  // Attaching has already set the dirty flag, so this change is not listed a second time.
  component.setState({ color: 2 });
  expect(scene.delta().toString()).toBe('new(1), dirty(0), deleted(0)');
  component.detach();
  expect(scene.delta().toString()).toBe('new(0), dirty(0), deleted(0)');
});

test('tracks the dirtiness flags of a frame', () => {
  const flags = () => [scene.hasAnyDirtiness(), scene.hasPersistentDirtiness()];
  const entity = scene.createEntity();
  expect(flags()).toEqual([true, false]);
  scene.clean();
  entity.attach(lamp());
  entity.setPersistence(PersistenceType.Actor);
  // Neither attaching a component nor the switch from `None` to `Actor` raises a flag.
  expect(flags()).toEqual([false, false]);
  entity.setPersistence(PersistenceType.Scene);
  // The switch to `Scene` concerns what is stored, but no component state has changed, so only the
  // second flag is raised.
  expect(flags()).toEqual([false, true]);
  scene.clean();
  entity.get(Lamp).setState({ color: 3 });
  expect(flags()).toEqual([true, true]);
});

test('iteration tolerates changes made by the callback', () => {
  const entities = [1, 2, 3].map(() => scene.createEntity().attach(lamp()));
  const seen: number[] = [];
  scene.forEachWithComponent(Lamp, (entity) => {
    seen.push(entity.id());
    // Limits the changes to the first visit. Entities added during the iteration are visited too,
    // so adding one on every visit would never end.
    if (seen.length === 1) {
      entities[1]?.remove();
      scene.createEntity().attach(lamp());
    }
  });
  // Entity 2 was removed before its turn and is skipped, while 4 was added in time to be visited.
  expect(seen).toEqual([1, 3, 4]);
  expect(scene.tryGetFirstWithComponent(Lamp)).toBe(entities[0]);
});

test('a coordinate system is found by name, also after its cached entity is removed', () => {
  const [first, last] = [1, 2].map(() =>
    scene.createEntity().attach(new CoordinateSystemComponent({ name: 'room' })),
  );
  // With two entities of the same name, the later one is found. After its removal the lookup falls
  // back to the first.
  expect(scene.getEntityIDForCoordinateSystem('room')).toBe(last?.id());
  last?.remove();
  expect(scene.getEntityIDForCoordinateSystem('room')).toBe(first?.id());
  expect([scene.getEntityIDForCoordinateSystem('SCENE'), scene.getEntityIDForCoordinateSystem('')]).toEqual([
    null,
    null,
  ]);
});

// Each row acts on `desk`, entity 1 with a lamp, and on an unnamed entity 2 without components.
// The last column is a part of the expected message, so spaces count. Entity 2 has no name, which
// is why one message ends after `name: ` and another shows the id.
test.each<[string, (entity: Entity, other: Entity) => unknown, string]>([
  ['attaching a second component of a class', (e) => e.attach(lamp()), 'twice, Lamp, name: desk'],
  [
    'attaching a component of another entity',
    (e, other) => other.attach(e.get(Lamp)),
    'attached to another entity, Lamp, name: ',
  ],
  [
    'attaching to a removed entity',
    (_, other) => [other.remove(), other.attach(lamp())],
    'not a part of a scene',
  ],
  ['getting a missing component', (_, other) => other.get(Lamp), "A Lamp is not attached to entity '2'"],
  [
    'detaching a different instance',
    (e) => e.detachInstance(lamp()),
    '[Entity]  Could not detach component instance.',
  ],
  ['ensureHas fails', (_, other) => other.ensureHas(Lamp), 'failed: :{"className":"Lamp"}'],
  ['removing an entity twice', (e) => [e.remove(), scene.removeEntity(e)], 'removed earlier'],
])('throws when %s', (_, act, message) => {
  const entity = scene.createEntity({ name: 'desk' }).attach(lamp());
  // Entity 2 is created inside the callback, as are the preparing steps of the rows, so a failure
  // there would also count as a throw. The message tells them apart.
  expect(() => act(entity, scene.createEntity())).toThrow(message);
});

test('a clone inherits the options that are not given', () => {
  const entity = scene
    .createEntity({ name: 'a', persistence: PersistenceType.Actor })
    .attachSyncedNonpersist(lamp(7));
  const same = entity.clone({ name: 'b' });
  expect([same.name(), same.persistence(), same.get(Lamp).state().color]).toEqual([
    'b',
    PersistenceType.Actor,
    7,
  ]);
  // Both flags are carried over from the original lamp and are not reset to a new component's
  // defaults.
  expect([same.get(Lamp).isSynchronized(), same.get(Lamp).isPersisted()]).toEqual([true, false]);
  // Works because the persistence is `Actor`, where only the flag decides. It is inherited like
  // the name.
  expect(entity.clone({ synchronized: false }).hasSynchronizedComponents()).toBe(false);
});

test('a delta returned earlier stays empty after its frame', () => {
  const scene = new Scene();
  scene.createEntity().attach(new TransformComponent());
  const delta = scene.delta();
  scene.clean();
  const idle = scene.delta();
  scene.clean();
  // Frames without changes share one delta object, so an idle scene does not create a new one each
  // time.
  expect(scene.delta()).toBe(idle);
  scene.createEntity().attach(new TransformComponent());
  // The new component appears in the current delta but not in the one kept from the first frame.
  expect([delta.empty(), scene.delta().empty()]).toEqual([true, false]);
});
