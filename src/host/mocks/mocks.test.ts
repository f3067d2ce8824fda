import { expect, test } from 'vitest';
import { MasterProtocols, Scene, type SimMessage } from '#/runtime';
import { createMockControllerWithEasyMountAndUnmount } from './createMockControllerWithEasyMountAndUnmount';
import { MockKeyValueStore } from './MockKeyValueStore';
import { MockSimulator } from './MockSimulator';
import { MockSynchronizer } from './MockSynchronizer';

test('the in-memory store rejects missing keys', async () => {
  const store = new MockKeyValueStore();
  await expect(store.get('a')).rejects.toThrow('kv store does not contain key a');
  await store.set('a', '1');
  expect(await store.get('a')).toBe('1');
  await store.delete('a');
  await expect(store.delete('a')).rejects.toThrow('kv store does not contain key a');
});

test('layers of one process share a room', async () => {
  const [first, second] = [
    new MockSynchronizer(new Scene()),
    new MockSynchronizer(new Scene(), MasterProtocols.NotMaster),
  ];
  await Promise.all([first.setup('mocks'), second.setup('mocks')]);
  expect(second.getScene().allocateEntityID() >>> 16).toBe(second.myActorNumber());
  const sent = { code: 1, content: 'hello', timeSentMs: 5 } as SimMessage;
  first.sendMessages([sent]);
  const received: unknown[] = [];
  second.emitReceivedMessages({ emitMessage: (message, from) => received.push([message, from]) });
  expect(received).toEqual([[sent, first.myActorNumber()]]);
  await first.destroy();
  expect(first.getNetworkTransport().isInRoom()).toBe(false);
  await second.destroy();
});

test('the empty layer keeps its scene once it is mounted', async () => {
  const { controller, scene, simulator, raycaster } = await createMockControllerWithEasyMountAndUnmount();
  expect(scene()).toBe(simulator().getScene());
  expect(scene().getMainCamera().name()).toBe('mainCamera');
  expect(() => controller().setScene(new Scene())).toThrow('please call set scene before mounting');
  expect(raycaster().castWithRayHits(expect.anything())).toEqual([]);
  await controller().unmount();
});

test('a local simulator runs its actions immediately', () => {
  const simulator = new MockSimulator();
  const calls: unknown[] = [];
  const handler = (_scene: unknown, _constants: unknown, info: unknown, payload: unknown) =>
    calls.push([info, payload]);
  expect([simulator.on('ACT', handler), simulator.on('OTHER', handler)]).toEqual([true, false]);
  simulator.emit('ACT', 1);
  expect(calls).toEqual([[{ predicted: false, from: 0 }, 1]]);
});
