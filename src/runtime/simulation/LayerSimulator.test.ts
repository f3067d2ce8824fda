/*
 * Runs several simulated devices in one process, joined by an in-memory network and a shared
 * store, on a fake clock. Before each test two devices join a fresh room: the first becomes the
 * master with actor number 1, the second the peer with number 2. A test edits one scene, lets time
 * and frames pass, and then compares the scenes with each other or with the stored one. Nothing is
 * received without a frame of the receiving device, so tests hold back frames to create edits that
 * cross on their way.
 */
import { Color, Vector3 } from 'three';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Component } from '../scene/Component';
import { registerComponent } from '../scene/componentSerializer';
import type { Entity } from '../scene/Entity';
import { Transform } from '../scene/Transform';
import { TransformComponent } from '../scene/TransformComponent';
import { PersistenceType } from '../scene/types';
import { clearRooms, InMemoryNetworkTransport } from '../sync/InMemoryNetworkTransport';
import { MemoryStore } from '../sync/testing/MemoryStore';
import { Participant, readStoredScene } from '../sync/testing/Participant';
import { ActionEmitter } from './ActionEmitter';
import { RoomActions } from './actions';
import { Constants } from './Constants';

class Lamp extends Component<{ color: number; label?: string }> {
  static readonly className = 'SharedLamp';
}
registerComponent(Lamp);

/**
 * Not registered for serialization, unlike the lamp, so it is attached only with the local
 * `attach`.
 */
class Marker extends Component {
  static readonly className = 'LocalMarker';
}

const FRAME_MS = 50;

let participants: Participant[];
let master: Participant;
let peer: Participant;
let kvs: MemoryStore;

/**
 * Advances the clock before each round of frames, in which the master comes before the peer. A
 * duration that is no multiple of 50 ms is rounded up: 120 ms gives three frames.
 */
function run(ms: number): void {
  for (let elapsed = 0; elapsed < ms; elapsed += FRAME_MS) {
    vi.advanceTimersByTime(FRAME_MS);
    for (const participant of participants) participant.frame();
  }
}

beforeEach(async () => {
  vi.useFakeTimers();
  kvs = new MemoryStore();
  participants = [];
  // The devices join one after the other, because the order decides who is the master and which
  // actor number each one gets.
  for (let i = 0; i < 2; i++) {
    const participant = new Participant(new InMemoryNetworkTransport(), kvs, 30_000);
    const joining = participant.join('room');
    // The join is awaited only after the fake timers have run, since a timer it waits for would
    // not fire by itself.
    await vi.runAllTimersAsync();
    await joining;
    participants.push(participant);
  }
  [master, peer] = participants as [Participant, Participant];
});
afterEach(() => {
  // The next test joins a room of the same name and must not meet the devices of this one.
  clearRooms();
  vi.useRealTimers();
});

const lamp = (color = 1) => new Lamp({ color, label: 'desk lamp' });
/**
 * The desk is created on the peer, so actor 2 owns it at first.
 */
const createDesk = () =>
  peer.scene
    .createEntity({ name: 'a desk', persistence: PersistenceType.Scene })
    .attachSynced(new TransformComponent())
    .attachSynced(lamp());

/**
 * Relies on the clone getting the id that follows the original's, so the peer must not create
 * another entity between the two.
 */
const copyOf = (entity: Entity) => entity.scene().getEntityByID(entity.id() + 1);

/** One change per frame, all within one batch. */
test.each<[string, Array<(entity: Entity) => unknown>]>([
  ['no change', []],
  ['changed', [(e) => e.get(Lamp).setState({ color: 2 })]],
  ['a field set to undefined', [(e) => e.get(Lamp).setState({ label: undefined })]],
  ['removed', [(e) => e.detach(Lamp)]],
  ['changed, then removed', [(e) => e.get(Lamp).setState({ color: 2 }), (e) => e.detach(Lamp)]],
  ['removed, then added', [(e) => e.detach(Lamp), (e) => e.attachSynced(lamp(3))]],
  [
    'removed, added and removed',
    [(e) => e.detach(Lamp), (e) => e.attachSynced(lamp(3)), (e) => e.detach(Lamp)],
  ],
  [
    'copied, then the copy changed',
    [(e) => e.clone({ name: 'copy' }), (e) => copyOf(e).get(Lamp).setState({ color: 4 })],
  ],
  [
    'replaced by one with fewer fields',
    [(e) => e.detach(Lamp), (e) => e.attachSynced(new Lamp({ color: 3 }))],
  ],
  [
    'removed while the other device has a local component on it',
    [(e) => master.scene.getEntityByID(e.id()).attach(new Marker({})), (e) => e.remove()],
  ],
  ['the entity removed', [(e) => e.remove()]],
])('both scenes are equal after: %s', (_, frames) => {
  const entity = createDesk();
  // Lets the creation arrive first, so that the changes below travel as updates of an entity that
  // both devices know.
  run(1000);
  expect(master.snapshot()).toEqual(peer.snapshot());
  for (const change of frames) {
    change(entity);
    // Only the peer gets a frame and the clock stands still, which keeps the changes in separate
    // frames but in one batch.
    peer.frame();
  }
  run(1000);
  expect(master.snapshot()).toEqual(peer.snapshot());
});

test('a child keeps its world pose when another device removes its parent', () => {
  const entity = createDesk();
  entity.transform().setPosition(new Vector3(0, 1, 0));
  run(1000);
  const vase = master.scene
    .createEntity({ persistence: PersistenceType.Scene })
    .attachSynced(TransformComponent.createFromPosition(0, 1, 0));
  // Changes only the parent and keeps the local position, so the vase now stands at a world height
  // of 1 + 1 = 2.
  vase.transform().setParentID(entity.id());
  run(1000);
  entity.remove(false);
  run(1000);
  // With the desk gone the local position is the world position, so it has to have become 2;
  // without the correction it would still be 1.
  expect(vase.transform().getPosition(new Vector3()).y).toBe(2);
  expect(master.snapshot()).toEqual(peer.snapshot());
});

test('received batches are applied in order once they are 450 ms old', () => {
  const entity = createDesk();
  peer.frame();
  const colors: number[] = [];
  // Gives 0 as long as the master does not know the desk; real colors start at 1.
  const seen = () => master.scene.tryGetEntityByID(entity.id())?.get(Lamp).state().color ?? 0;
  for (let color = 2; color < 30; color++) {
    entity.get(Lamp).setState({ color });
    run(FRAME_MS);
    colors.push(seen());
  }
  // The first batch is sent after at most 150 ms.
  expect(colors.slice(0, 9)).toEqual(new Array(9).fill(0));
  // Sample i is taken (i + 1) * 50 ms after the start, so this one is at 700 ms, later than the
  // 150 + 450 = 600 ms that the first batch needs at most.
  expect(colors[13]).toBeGreaterThan(0);
  // Equality with a sorted copy means that no older color ever replaced a newer one.
  expect(colors).toEqual([...colors].sort((a, b) => a - b));
});

test('a component of an unknown class is skipped, and kept by the next save', async () => {
  const entity = createDesk();
  // Taken from the prototype because the spy replaces the method on the instance, where calling it
  // would lead back into the mock.
  const { receiveBufferedMessages } = InMemoryNetworkTransport.prototype;
  vi.spyOn(master.transport, 'receiveBufferedMessages').mockImplementation(() =>
    receiveBufferedMessages
      .call(master.transport)
      .map((message) => ({ ...message, content: message.content.replaceAll('SharedLamp', 'FutureLamp') })),
  );
  run(1000);
  expect(Object.keys(master.scene.getEntityByID(entity.id()).components())).toEqual(['TransformComponent']);
  // The peer saves first, so that the lamp is in the store before the master, which could not read
  // it, saves over it.
  expect(await peer.simulator.postUpdate(true)).toBe('saved');
  run(FRAME_MS);
  expect(await master.simulator.postUpdate(true)).toBe('saved');
  expect((await readStoredScene(kvs, 'room')).getEntityByID(entity.id()).has(Lamp)).toBe(true);
});

test('an action runs once on each device', () => {
  const calls: unknown[] = [];
  const listen = (participant: Participant, name: string) =>
    participant.simulator.on('PAINT', (scene, _, info, payload) => {
      expect(scene).toBe(participant.scene);
      calls.push([name, info, payload]);
    });
  listen(master, 'master');
  listen(peer, 'peer');
  peer.simulator.emit('PAINT', { id: 7, tips: [1, 'two'] });
  // Runs the handler twice on this device only; nothing of it may show up in the master's calls.
  peer.simulator.emitPredicted('PAINT', undefined, 2);
  run(FRAME_MS);
  const payload = { id: 7, tips: [1, 'two'] };
  // The master has its frame before the peer, so the peer's three calls can precede the master's
  // only if they did not wait for a frame.
  expect(calls).toEqual([
    ['peer', { predicted: false, from: 2 }, payload],
    ['peer', { predicted: true, from: 2 }, undefined],
    ['peer', { predicted: true, from: 2 }, undefined],
    ['master', { predicted: false, from: 2 }, payload],
  ]);
});

test('a handler that throws drops only its own message', () => {
  const done: unknown[] = [];
  master.simulator.on('PAINT', (_scene, _constants, _info, payload) => {
    if (payload === 1) throw new Error('no paint');
    done.push(payload);
  });
  for (const payload of [1, 2, 3]) peer.simulator.emit('PAINT', payload);
  // The clock has not moved and the peer had no frame: actions are sent when they are emitted and
  // skip the delay of batches.
  expect(() => master.frame()).toThrow('no paint');
  // The throwing message must already be off the queue, or this frame would fail on it again and
  // never reach 2 and 3.
  master.frame();
  expect(done).toEqual([2, 3]);
});

test('a handler can be registered for only one action at a time', () => {
  const handler = () => {};
  expect([peer.simulator.on('A', handler), peer.simulator.on('B', handler)]).toEqual([true, false]);
  // The handler belongs to A, so removing it under B must change nothing, and the next
  // registration still fails.
  peer.simulator.remove('B', handler);
  expect(peer.simulator.on('A', handler)).toBe(false);
  peer.simulator.remove('A', handler);
  expect(peer.simulator.on('B', handler)).toBe(true);
});

test('waitFor resolves with the n-th emission', async () => {
  const emitter = new ActionEmitter();
  const emit = (payload: number) =>
    emitter.emit('TICK', { predicted: false, from: 1 }, master.scene, new Constants(), payload);
  const third = emitter.waitFor('TICK', 3);
  // The fourth emission checks that the promise keeps the arguments of the third. The payload is
  // the last of the four arguments, at index 3.
  for (let count = 1; count <= 4; count++) emit(count);
  expect((await third)[3]).toBe(3);
});

test('the master cleans up after an actor that left', () => {
  const { Actor, Scene } = PersistenceType;
  const avatar = peer.scene.createEntity({ persistence: Actor }).attachSynced(new TransformComponent());
  const placed = peer.scene
    .createEntity({ persistence: Scene })
    .attachSynced(new TransformComponent({ parent: avatar.id() }))
    .attachSyncedNonpersist(lamp());
  run(1000);
  const departed: unknown[] = [];
  master.simulator.on(RoomActions.ACTOR_LEFT, (_scene, _constants, _info, actor) => departed.push(actor));
  peer.synchronizer.getNetworkTransport().leaveCurrentRoom();
  // There is no frame after the peer left, so the master has to clean up as soon as it hears of
  // the departure.
  expect(departed).toEqual([2]);
  expect(master.scene.tryGetEntityByID(avatar.id())).toBe(null);
  // The entity belongs to the scene and outlives its creator, even though its parent was the
  // avatar. The lamp was attached as not persistent and goes.
  expect(Object.keys(master.scene.getEntityByID(placed.id()).components())).toEqual(['TransformComponent']);
});

test('before its first frame, a device applies the last edits of who has left', async () => {
  const avatar = peer.place('avatar', PersistenceType.Actor);
  const placed = peer.scene
    .createEntity({ persistence: PersistenceType.Scene })
    .attachSynced(new TransformComponent({ parent: avatar.id() }));
  run(1000);
  // Not added to `participants`, so `run` gives it no frame and the edits below pile up unread.
  const newcomer = new Participant(new InMemoryNetworkTransport(), kvs, 30_000);
  const joining = newcomer.join('room');
  await vi.runAllTimersAsync();
  await joining;
  avatar.transform().setPosition(new Vector3(1, 0, 0));
  run(1000);
  for (const { transport } of participants) transport.destroy();
  newcomer.frame();
  const { position } = newcomer.scene
    .getEntityByID(placed.id())
    .transform()
    .getWorldTransform(new Transform());
  // The avatar's move has to be applied before the avatar is removed. In the other order the
  // placed entity would keep the old world position, 0.
  expect([position.x, newcomer.scene.tryGetEntityByID(avatar.id())]).toEqual([1, null]);
});

test('destroy sends pending changes', () => {
  run(150);
  const entity = createDesk();
  peer.frame();
  peer.simulator.destroy();
  // Keeps `run` from giving the destroyed peer another frame.
  participants = [master];
  run(500);
  expect(master.scene.tryGetEntityByID(entity.id())?.name()).toBe('a desk');
});

test('an entry for a missing component or an unserializable value does not affect other entries', async () => {
  const [first, second] = [createDesk(), createDesk()];
  run(1000);
  // Only the master lacks the lamp now, so the peer's next change refers to a component that is
  // missing there.
  master.scene.getEntityByID(first.id()).detach(Lamp);
  first.get(Lamp).setState({ color: 2 });
  // The cast gets an instance of an unregistered class past the type check. Only the label may be
  // lost; the color in the same state has to arrive.
  second.get(Lamp).setState({ color: 3, label: new Color() as never });
  run(1000);
  expect(await peer.simulator.postUpdate(true)).toBe('saved');
  for (const scene of [master.scene, await readStoredScene(kvs, 'room')]) {
    expect(scene.getEntityByID(second.id()).get(Lamp).state()).toEqual({ color: 3 });
  }
  // A change must not bring back a component that was removed.
  expect(master.scene.getEntityByID(first.id()).has(Lamp)).toBe(false);
});

test('after two ownership requests in one frame, both devices name the same owner', () => {
  const entity = createDesk();
  run(1000);
  master.take(entity.id());
  // As if a third device owned it.
  entity._owner = 9;
  // Neither device has had a frame since the first request, so the two requests cross.
  peer.take(entity.id());
  run(FRAME_MS);
  const owners = participants.map(({ scene }) => scene.getEntityByID(entity.id()).owner());
  // Either device may win; what matters is that both name the same one.
  expect([
    [1, 1],
    [2, 2],
  ]).toContainEqual(owners);
});

test('a move made in the frame in which ownership is lost is still sent', () => {
  const entity = createDesk();
  run(1000);
  const taken = master.take(entity.id());
  // The peer has not processed the master's request yet and moves the desk as its owner.
  entity.transform().setPosition(new Vector3(4, 0, 0));
  run(1000);
  expect([entity.owner(), taken.transform().getPosition(new Vector3()).x]).toEqual([1, 4]);
});

test('edits of a device whose clock is ten minutes ahead arrive in time, and hold up no others', async () => {
  const third = new Participant(new InMemoryNetworkTransport(), kvs, 30_000);
  const joining = third.join('room');
  await vi.runAllTimersAsync();
  await joining;
  const runWithFastClock = () => {
    for (let elapsed = 0; elapsed < 2000; elapsed += FRAME_MS) {
      vi.advanceTimersByTime(FRAME_MS);
      master.frame();
      third.frame();
      const now = Date.now();
      // Only the peer's frame sees the fast clock. The real time is restored right after it, so
      // the offset does not add up over the rounds.
      vi.setSystemTime(now + 600_000);
      peer.frame();
      vi.setSystemTime(now);
    }
  };
  const desk = createDesk();
  const table = third.place('a table');
  runWithFastClock();
  expect(master.names()).toEqual(['a desk', 'a table']);
  // The later edit wins, whatever the clocks say.
  desk.transform().setPosition(new Vector3(1, 0, 0));
  runWithFastClock();
  // This edit is made last but on a clock ten minutes behind the peer's, so comparing plain times
  // would let the peer's position 1 win.
  third
    .take(desk.id())
    .transform()
    .setPosition(new Vector3(2, 0, 0));
  table.transform().setPosition(new Vector3(3, 0, 0));
  runWithFastClock();
  const positions = [desk, table].map(
    (entity) => master.scene.getEntityByID(entity.id()).transform().getPosition(new Vector3()).x,
  );
  expect(positions).toEqual([2, 3]);
});

test('a device whose clock is set back continues to send and to receive', () => {
  createDesk();
  master.place('a chair');
  run(FRAME_MS);
  // One hour back: everything sent so far now seems to come from the future, and waiting for the
  // clock to catch up would outlast the second below.
  vi.setSystemTime(Date.now() - 3_600_000);
  run(1000);
  for (const participant of participants) expect(participant.names()).toEqual(['a chair', 'a desk']);
});

test('a deletion removes the same children everywhere, also one that has just left its parent elsewhere', () => {
  const parent = createDesk();
  const child = (name: string) => {
    const entity = peer.place(name);
    entity.transform().setParentID(parent.id());
    return entity.id();
  };
  const [left, joined] = [child('left'), peer.place('joined').id()];
  run(1000);
  master.take(left).transform().setParent(null);
  master.take(joined).transform().setParentID(parent.id());
  // The peer has seen neither change: for it, `left` is still a child of the desk and `joined` is
  // not one yet.
  peer.simulator.emit<string>('REQUEST_DELETE', { entityID: parent.id() });
  run(1000);
  // The test leaves open which children go, and demands only that both devices agree.
  expect(master.names()).toEqual(peer.names());
  expect(master.snapshot()).toEqual(peer.snapshot());
});

test('an object that is put on another one while that is deleted stands there at once, and on every device', () => {
  const [table, vase] = [peer.place('table'), peer.place('vase')];
  table.transform().setPosition(new Vector3(1, 0, 0));
  run(1000);
  const moved = master.take(vase.id()).transform();
  moved.setParentID(table.id());
  moved.setPosition(new Vector3(2, 0, 0));
  // The peer removes the table before it learns that the vase now stands on it.
  table.remove();
  const seen = new Set<number>();
  for (let frame = 0; frame < 20; frame++) {
    run(FRAME_MS);
    seen.add(vase.transform().getWorldTransform(new Transform()).position.x);
  }
  // The table's 1 plus the vase's local 2 makes 3. A 2 in between would mean that the vase was
  // shown for a frame without the table's offset.
  expect([...seen]).toEqual([0, 3]);
  expect(master.snapshot()).toEqual(peer.snapshot());
});
