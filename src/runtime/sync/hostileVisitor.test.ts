import { Matrix4, Vector3 } from 'three';
import { expect, test, vi } from 'vitest';
import { eventually } from '../../../service/testing/testService';
import { MaterialComponent } from '../render/MaterialComponent';
import { GLTFModelComponent, TextGeometryComponent } from '../render/renderComponents';
import { VisibleComponent } from '../render/VisibleComponent';
import type { Component } from '../scene/Component';
import type { Entity } from '../scene/Entity';
import { JsonSerializer } from '../scene/serializer/JsonSerializer';
import { Transform } from '../scene/Transform';
import { TransformComponent } from '../scene/TransformComponent';
import { PersistenceType } from '../scene/types';
import { allowVisitorModels } from '../simulation/applyPresence';
import { snapshotSync } from '../simulation/SceneSync';
import { NetworkMessageCodes } from './NetworkTransport';
import { copyKey, encodeCopy } from './SceneCopy';
import { encodeScene } from './SceneStore';
import { type Participant, readStoredScene, snapshotOf } from './testing/Participant';
import { startLiveRoom } from './testing/startLiveRoom';

function runFrame(...devices: Participant[]): void {
  vi.setSystemTime(Date.now() + 500);
  for (const device of devices) device.frame();
}

/** Fakes ownership of an entity, so the visitor's device broadcasts its changes to it. */
function fakeOwnership(entity: Entity): Entity {
  entity._owner = entity.scene()._actorNumber;
  return entity.makeSynchronized();
}

function sendRaw({ transport }: Participant, message: object): void {
  transport.enqueueMessage({ code: NetworkMessageCodes.SIM_MESSAGE, content: JSON.stringify(message) }, {});
  transport.sendEnqueuedMessages();
}

const emit = ({ simulator }: Participant, action: string, payload?: unknown) =>
  simulator.emit(action, payload);

test.each<[string, (visitor: Participant, statue: Entity) => unknown]>([
  ['resets the room', (visitor) => emit(visitor, 'RESET_ROOM')],
  ['requests a delete', (visitor, statue) => emit(visitor, 'REQUEST_DELETE', { entityID: statue.id() })],
  ['requests ownership', (visitor, statue) => visitor.take(statue.id())],
  [
    'sets a transform',
    (visitor, statue) =>
      emit(visitor, 'SET_ENTITY_TRANSFORM', { id: statue.id(), transform: Transform.fromUniformScale(0) }),
  ],
  ['claims that the editor has left', (visitor) => emit(visitor, 'ACTOR_LEFT', 1)],
  [
    'syncs a move',
    (_, statue) =>
      fakeOwnership(statue)
        .transform()
        .setPosition(new Vector3(9, 9, 9)),
  ],
  ['syncs a new component', (_, statue) => fakeOwnership(statue).attachSynced(new MaterialComponent())],
  ['syncs a removal', (_, statue) => fakeOwnership(statue).remove()],
  ['adds a persistent entity', (visitor) => visitor.place('graffiti')],
  [
    'hides a material on its coordinate system',
    ({ scene }) => scene._createLocalCoordinateSystem('phone').attachSynced(new MaterialComponent()),
  ],
  [
    "takes the editor's next entity id",
    ({ scene }, statue) =>
      scene
        .createEntityWithID(statue.id() + 1, { persistence: PersistenceType.Actor })
        .attachSynced(new TransformComponent()),
  ],
  ['sends a malformed sync', (visitor) => sendRaw(visitor, { code: 1, content: 7, timeSentMs: 0 })],
  ['sends a malformed action', (visitor) => sendRaw(visitor, { code: 0, content: {}, timeSentMs: 0 })],
  [
    'sends a class that nobody knows',
    (visitor) =>
      sendRaw(visitor, {
        code: 1,
        content: { version: 3, data: { sync: { o: { $: 'Unknown', v: 0 } } } },
        timeSentMs: 0,
      }),
  ],
  [
    'sends a sync from the future',
    (visitor) => sendRaw(visitor, { code: 1, content: { version: 3, data: { sync: {} } }, timeSentMs: 1e15 }),
  ],
])('a visitor that %s changes nothing, and stays visible', async (_, attack) => {
  const live = await startLiveRoom();
  const editor = await live.joinAsEditor();
  const statue = editor.place('statue');
  runFrame(editor);
  const before = editor.snapshot();
  const forbidden = vi.fn();
  editor.simulator.on('RESET_ROOM', () => forbidden());
  editor.simulator.on('ACTOR_LEFT', () => forbidden());
  editor.synchronizer.onSkippedEdits = forbidden;

  const visitor = await live.joinAsVisitor();
  runFrame(visitor);
  attack(visitor, visitor.scene.getEntityByID(statue.id()));
  runFrame(visitor);
  visitor.place('avatar', PersistenceType.Actor);
  visitor.scene._createLocalCoordinateSystem('MAP').attachSynced(new TransformComponent());
  runFrame(visitor);
  await eventually(() => {
    runFrame(editor);
    expect(editor.names()).toContain('avatar');
  });

  expect(editor.names()).toEqual(['Local Coordinate System', 'avatar', 'statue']);
  expect(editor.scene.getEntityIDForCoordinateSystem('MAP')).toBe(null);
  expect(forbidden).not.toHaveBeenCalled();
  expect(await editor.leave()).toBe('saved');
  expect(snapshotOf(await readStoredScene(live.storeOf(live.owner.token), live.room))).toEqual(before);
});

test("of a visitor's entities, only what the app's own presence consists of is shown", async () => {
  const model = 'v2/avatars/phone/Avatar.gltf';
  allowVisitorModels((path) => `https://own.example/${path}`, [model]);
  const live = await startLiveRoom();
  const [editor, visitor] = [await live.joinAsEditor(), await live.joinAsVisitor()];
  const show = (name: string, ...components: Component[]) => {
    const entity = visitor.place(name, PersistenceType.Actor);
    for (const component of components) entity.attachSynced(component);
    return entity.transform();
  };
  const modelAt = (uri: string) => new GLTFModelComponent({ uri, scale: new Vector3(50, 50, 50) });
  show('0 avatar', modelAt(`https://visitor.example/static/${model}`), new VisibleComponent());
  show('1 spy', modelAt(`https://visitor.example/other.gltf?/${model}#`));
  show('2 banner', TextGeometryComponent.create('Buy now'));
  show('3 malformed', new VisibleComponent({ visible: { toString: 1 } as never }));
  const giant = show('4 giant').getMutableState().transform;
  giant.scale.setScalar(1000);
  giant.quaternion.set(0, 0, 0, 1000);
  for (let i = 0; i < 100; i++) show(`5 flood ${i}`);
  runFrame(visitor);
  await eventually(() => {
    runFrame(editor);
    expect(editor.names()).toContain('0 avatar');
  });

  const { scene } = editor;
  const entities = [...scene._entities.values()].sort((a, b) => (a.name() < b.name() ? -1 : 1));
  expect(entities.length).toBeLessThan(50);
  expect(entities.slice(0, 4).map((entity) => Object.keys(entity.components()))).toEqual([
    ['TransformComponent', 'GLTFModelComponent', 'VisibleComponent'],
    ['TransformComponent'],
    ['TransformComponent'],
    ['TransformComponent'],
  ]);
  expect(entities[0]?.get(GLTFModelComponent).state()).toEqual({
    uri: `https://own.example/${model}`,
    scale: new Vector3(1, 1, 1),
  });
  expect(entities[4]?.transform().getWorldMatrix(new Matrix4())).toEqual(new Matrix4());
});

test("an editor takes only presence from a visitor's forged snapshot, and the rest from the checkpoint", async () => {
  const live = await startLiveRoom();
  const first = await live.joinAsEditor();
  const statue = first.place('statue');
  await first.leave();
  await eventually(async () => {
    const response = await fetch(`${live.service.relayHttpUrl}/currentActors/${live.room}`);
    expect(await response.json()).toEqual([]);
  });

  // In the new room the visitor is actor 1, the number that the statue's id and owner carry.
  const kvs = live.storeOf('ANONYMOUS');
  const visitor = await live.joinAsVisitor(kvs);
  const moved = visitor.scene.getEntityByID(statue.id()).transform();
  moved.setPosition(new Vector3(9, 9, 9));
  const forged = [
    moved,
    visitor.place('graffiti').transform(),
    visitor.place('avatar', PersistenceType.Actor).transform(),
  ];
  const serializer = new JsonSerializer();
  serializer.serializeAny('live', { presence: snapshotSync(forged) });
  const { set } = kvs;
  kvs.set = () => set.call(kvs, copyKey(live.room, 1, 2), encodeScene(visitor.scene, serializer));

  const editor = await live.joinAsEditor();
  expect(editor.names()).toEqual(['avatar', 'statue']);
  expect(await editor.leave()).toBe('saved');
  expect(snapshotOf(await readStoredScene(kvs, live.room))).toEqual(first.snapshot());
});

test("an editor ignores a visitor's copy that arrives late", async () => {
  const live = await startLiveRoom();
  const kvs = live.storeOf('ANONYMOUS');
  const visitor = await live.joinAsVisitor(kvs);
  visitor.transport.setOnMessage(() => {});
  // The editor requests the presence from this one next.
  await live.joinAsVisitor();
  const store = live.storeOf(live.owner.token);
  const read = vi.spyOn(store, 'get');
  const editor = await live.joinAsEditor(store);

  visitor.place('graffiti');
  const key = copyKey(live.room, 1, 3);
  await kvs.set(key, encodeCopy(visitor.scene, { position: null }, false));
  visitor.transport.enqueueMessage({ code: NetworkMessageCodes.STATE_RESPONSE, content: key }, {});
  visitor.place('avatar', PersistenceType.Actor);
  runFrame(visitor);
  await eventually(() => {
    runFrame(editor);
    expect(editor.names()).toEqual(['avatar']);
  });
  expect(read).not.toHaveBeenCalledWith(key);
});

test('an avatar is removed even if the master never announces the departure', async () => {
  const live = await startLiveRoom();
  const silentMaster = await live.joinAsVisitor();
  const editor = await live.joinAsEditor();
  const other = await live.joinAsEditor();
  vi.spyOn(silentMaster.transport, 'enqueueMessage').mockImplementation(() => {});
  const onLeft = vi.fn();
  editor.simulator.on('ACTOR_LEFT', onLeft);
  other.place('avatar', PersistenceType.Actor);
  other.place('statue');
  await eventually(() => {
    runFrame(other, editor);
    expect(editor.names()).toEqual(['avatar', 'statue']);
  });

  await other.leave();
  await eventually(() => {
    runFrame(editor);
    expect(onLeft).toHaveBeenCalledOnce();
  });
  expect(editor.names()).toEqual(['statue']);
});
