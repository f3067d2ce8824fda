import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { psleep } from '../http/promises';
import { TransformComponent } from '../scene/TransformComponent';
import { PersistenceType } from '../scene/types';
import { clearRooms, InMemoryNetworkTransport } from './InMemoryNetworkTransport';
import { MasterProtocols, NetworkMessageCodes } from './NetworkTransport';
import { MemoryStore } from './testing/MemoryStore';
import { Participant } from './testing/Participant';

const { Actor, Scene } = PersistenceType;

let kvs: MemoryStore;
beforeEach(() => {
  vi.useFakeTimers();
  kvs = new MemoryStore();
});
afterEach(() => {
  clearRooms();
  vi.useRealTimers();
});

const participant = () => new Participant(new InMemoryNetworkTransport(), kvs, 30_000);

async function join(joining: Participant): Promise<Participant> {
  const joined = joining.join('room');
  joined.catch(() => {});
  await vi.runAllTimersAsync();
  return joined;
}

/** Someone in the room who follows no rules. */
async function stranger() {
  const transport = new InMemoryNetworkTransport(MasterProtocols.NotMaster);
  await transport.createOrJoinRoom('room');
  const respond = (content: string) => {
    transport.enqueueMessage({ code: NetworkMessageCodes.STATE_RESPONSE, content }, {});
    transport.sendEnqueuedMessages();
  };
  return { transport, respond };
}

test('a peer gets the scene of the master, and nothing of the hand-over stays', async () => {
  const master = await join(participant());
  master.scene.createEntity({ persistence: Scene }).attachSynced(new TransformComponent());
  const gone = master.scene.createEntity({ persistence: Actor }).attachSynced(new TransformComponent());
  gone._owner = 9;
  master.frame();
  const peer = await join(participant());
  expect(peer.snapshot()).toEqual(master.snapshot());
  expect(peer.scene.tryGetEntityByID(gone.id())).toBe(null);
  expect([...kvs.texts.keys()]).toEqual([]);
  expect(peer.scene.createEntity().owner()).toBe(2);
});

test('the master answers only when it has read the scene itself', async () => {
  const first = await join(participant());
  first.scene.createEntity({ name: 'stored', persistence: Scene });
  await first.synchronizer.maybeCheckpoint(true);
  await first.synchronizer.destroy();

  const { get } = kvs;
  kvs.get = async (key) => {
    if (key === 'room') await psleep(500);
    return get.call(kvs, key);
  };
  const master = participant().join('room');
  const peer = participant().join('room');
  await vi.runAllTimersAsync();
  expect((await peer).snapshot()).toEqual((await master).snapshot());
  expect((await peer).scene._entities.size).toBe(1);
});

test('keys that are not for this device are neither read nor deleted', async () => {
  const { transport, respond } = await stranger();
  kvs.texts.set('other_room', 'precious');
  kvs.texts.set('room_transient_1_3', 'for someone else');
  const peer = participant().join('room');
  transport.setOnMessage(() => {
    for (const key of ['other_room', 'room_transient_1_3', '']) respond(key);
  });
  await vi.runAllTimersAsync();
  await peer;
  for (const key of ['other_room', 'room_transient_1_3', '']) respond(key);
  await vi.runAllTimersAsync();
  expect(kvs.texts.size).toBe(2);
});

test('without a master the peer gives up after six requests', async () => {
  const { transport } = await stranger();
  const requests = vi.fn();
  transport.setOnMessage(requests);
  const start = Date.now();
  await expect(join(participant())).rejects.toMatchObject({
    name: 'FailedToJoinRoomError',
    message:
      'Failed to Join Room: room - Error: OxlError: Timed out waiting for Master to send scene RESPONSE',
  });
  expect([requests.mock.calls.length, Date.now() - start]).toEqual([6, 64_500]);
});

test('an answer that comes between two requests is enough', async () => {
  const { transport, respond } = await stranger();
  const master = participant();
  await master.synchronizer.setup('elsewhere');
  master.scene.createEntity({ name: 'late', persistence: Scene });
  await master.synchronizer.maybeCheckpoint(true);
  const requests = vi.fn(() => {
    kvs.texts.set('room_transient_1_2', kvs.texts.get('elsewhere') ?? '');
    setTimeout(respond, 9500, 'room_transient_1_2');
  });
  transport.setOnMessage(requests);
  const peer = await join(participant());
  expect([peer.scene._entities.size, requests.mock.calls.length]).toEqual([1, 1]);
});

test('a device keeps what is its own when the room no longer lists it', async () => {
  const master = await join(participant());
  const camera = master.scene.createEntity({ persistence: Actor }).attachSynced(new TransformComponent());
  const left = master.scene.createEntity({ persistence: Actor }).attachSynced(new TransformComponent());
  left._owner = 7;
  master.scene.createEntity({ persistence: Scene });
  master.transport.testDropRoomConnection();
  expect(await master.synchronizer.maybeCheckpoint(true)).toBe('saved');
  expect([...master.scene._entities.keys()]).toContain(camera.id());
  expect([...master.scene._entities.keys()]).not.toContain(left.id());
});

test('a list of actors that cannot be had spoils no hand-over', async () => {
  const master = await join(participant());
  master.scene.createEntity({ persistence: Scene });
  const peer = participant();
  for (const { transport } of [master, peer]) {
    transport.currentActors = async () => {
      throw new Error('offline');
    };
  }
  await join(peer);
  expect([peer.scene._entities.size, kvs.texts.size]).toEqual([1, 0]);
  expect(await master.synchronizer.maybeCheckpoint(true)).toBe('failed');
});
