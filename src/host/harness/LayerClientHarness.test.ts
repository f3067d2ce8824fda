import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  createLayerSettings,
  HardwareInputs,
  InputEmitter,
  LifecycleInputs,
  type LifecyclePayload,
  NativeEventInputs,
  Scene,
} from '#/runtime';
import { MockController } from '../mocks/MockController';
import { MockSpaceInterface } from '../mocks/MockSpaceInterface';
import { MockApplicationContext, MockUAPI } from '../mocks/MockUAPI';
import { MockView } from '../mocks/MockView';
import type { HarnessSetup, LayerController } from '../types';
import { setDebug } from './catchAllFirewall';
import { LayerClientHarness } from './LayerClientHarness';
import { withPermissions } from './layerPermissions';

const POINTER_MOVE: string = NativeEventInputs.POINTER_MOVE;

beforeEach(() => {
  vi.useFakeTimers({ now: 1_000_000 });
  vi.spyOn(console, 'error').mockImplementation(() => {});
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  setDebug(false);
});

class Layer implements LayerController {
  readonly calls: string[];

  constructor(
    readonly name: string,
    calls: string[] = [],
    private readonly mounting?: Promise<void>,
  ) {
    this.calls = calls;
  }

  async mount(_api: unknown, info: { scene?: Scene | null }) {
    this.calls.push(`${this.name} mounts`);
    await this.mounting;
    this.calls.push(`${this.name} is mounted`);
    info.scene = new Scene();
  }

  unmount() {
    this.calls.push(`${this.name} is unmounted`);
  }

  createUi = () => null;
  simulator = () => null;
}

function makeHarness(view = new MockView()) {
  const { platformContext, halcyraClient } = new MockApplicationContext();
  return new LayerClientHarness(platformContext, halcyraClient, new MockUAPI().graphQLClient, null, view);
}

const setupOf = (controller: LayerController, name = 'layer'): HarnessSetup => ({
  layerClient: { name, controller },
  spaceCtx: new MockSpaceInterface(),
  flagsManager: { getValues: () => ({}) },
});

async function createRunningHarness() {
  const harness = makeHarness();
  await harness.setup(setupOf(new Layer('layer')));
  harness.setActive(true);
  return harness;
}

test('runs sixty fixed steps a second at any frame rate, and catches up at most ten seconds', async () => {
  const harness = await createRunningHarness();
  const inputs: string[] = [];
  const deltaTimes: number[] = [];
  for (const input of Object.values(LifecycleInputs)) {
    harness.emitter().on(input, ({ deltaTime }: LifecyclePayload) => {
      inputs.push(input.replace('LIFECYCLE_', ''));
      if (input === LifecycleInputs.UPDATE) deltaTimes.push(deltaTime);
    });
  }
  const frameAfter = (ms: number) => {
    inputs.length = 0;
    vi.advanceTimersByTime(ms);
    harness.step();
    return inputs.filter((input) => input === 'FIXED_UPDATE').length;
  };
  expect([10, 10, 14, 10].map(frameAfter)).toEqual([0, 1, 1, 0]);
  frameAfter(10);
  expect(inputs).toEqual(['PRE_UPDATE', 'FIXED_UPDATE', 'UPDATE', 'POST_UPDATE', 'UI_UPDATE']);
  harness.setActive(false);
  vi.advanceTimersByTime(2000);
  harness.step();
  harness.setActive(true);
  expect(frameAfter(0)).toBeGreaterThanOrEqual(119);
  expect(deltaTimes.at(-1)).toBeCloseTo(2);
  expect(frameAfter(600_000)).toBe(600);
  expect(frameAfter(17)).toBeLessThanOrEqual(2);
  vi.setSystemTime(Date.now() - 3_600_000);
  expect([frameAfter(0), deltaTimes.at(-1), frameAfter(17)]).toEqual([0, 0, 1]);
});

test('inputs are queued while the view is busy, and a failing one does not block the others', async () => {
  const harness = await createRunningHarness();
  const received: unknown[] = [];
  harness.emitter().on(POINTER_MOVE, (payload) => {
    if (payload === 'bad') throw new Error('a layer fails');
    received.push(payload);
  });
  harness.pauseEmitter();
  harness.emit(POINTER_MOVE, 'bad');
  harness.emit(POINTER_MOVE, 'thrice', 3);
  expect(received).toEqual([]);
  harness.resumeEmitter();
  harness.resumeEmitter();
  expect(received).toEqual(['thrice', 'thrice', 'thrice']);
  expect(console.error).toHaveBeenCalledOnce();

  const runtimeInputs: unknown[] = [];
  harness.runtimeEmitter().on(POINTER_MOVE, (payload) => runtimeInputs.push(payload));
  harness.pauseEmitter();
  harness.emit(POINTER_MOVE, 'queued');
  harness.setActive(false);
  harness.emit(POINTER_MOVE, 'inactive');
  harness.resumeEmitter();
  expect(runtimeInputs).toEqual(['inactive', 'queued']);
  expect(received).toHaveLength(3);
});

test('destroying during a slow setup and opening another layer keeps the new layer', async () => {
  const view = new MockView();
  const harness = makeHarness(view);
  const calls: string[] = [];
  let join = () => {};
  const joined = new Promise<void>((resolve) => {
    join = resolve;
  });
  view.deleteScene = (room?: string) => calls.push(`${room} is deleted`);
  const first = harness.setup(setupOf(new Layer('first', calls, joined), 'first'));
  const destroyed = harness.destroy();
  const second = harness.setup(setupOf(new Layer('second', calls), 'second'));
  join();
  await Promise.all([first, destroyed, second]);
  expect(calls).toEqual([
    'first mounts',
    'first is mounted',
    'first is deleted',
    'first is unmounted',
    'second mounts',
    'second is mounted',
  ]);
  harness.setActive(true);
  expect(harness.isActive()).toBe(true);
  expect(harness.getViewUpdateInfo().name).toBe('second');
});

test("a layer without a scene does not show the previous layer's scene", async () => {
  const harness = await createRunningHarness();
  expect(harness.getViewUpdateInfo().scene).toBeInstanceOf(Scene);
  await harness.destroy();
  await harness.setup(setupOf(new MockController()));
  expect(harness.getViewUpdateInfo().scene).toBeNull();
  expect(harness.isActive()).toBe(true);
});

test('a mount failure is logged, or thrown while debugging', async () => {
  const failing = new Layer('layer', [], Promise.reject(new Error('no room')));
  const harness = makeHarness();
  const emitter = new InputEmitter();
  await harness.setup({ ...setupOf(failing), emitter });
  harness.setActive(true);
  expect(harness.isActive()).toBe(false);
  expect(harness.emitter()).toBe(emitter);
  expect(console.error).toHaveBeenCalledWith('Failed to initialize LayerClient - ', new Error('no room'));
  setDebug(true);
  await expect(harness.setup(setupOf(failing))).rejects.toThrow('no room');
  await harness.destroy();
});

test('destroy removes all listeners', async () => {
  const harness = await createRunningHarness();
  const received = vi.fn();
  harness.emitter().on(HardwareInputs.VIEWPORT_UPDATED, received);
  await harness.destroy();
  await harness.destroy();
  harness.emitter().emit<string>(HardwareInputs.VIEWPORT_UPDATED);
  expect(received).not.toHaveBeenCalled();
});

test.each([
  ['no user', null, {}, {}],
  ['an anonymous user in a space without a creator', { id: null, userName: null }, {}, {}],
  [
    'the creator',
    { id: 'me', userName: 'ann' },
    {},
    { canEdit: true, editMode: true, isAuthenticated: true },
  ],
  ['a user without a name', { id: 'you' }, {}, {}],
  ['an employee', { id: 'you', groups: new Set(['Employees']) }, {}, { isEmployee: true }],
  [
    'an employee who may edit any space',
    { groups: new Set(['Employees']) },
    { useQuorvel: true },
    { isEmployee: true, canEdit: true, editMode: true },
  ],
  [
    'the relay, when it is on',
    null,
    { enableRelayNetworkTransport: true, relayNetworkTransportIP: 'relay' },
    { relayNetworkTransportIP: 'relay' },
  ],
  ['the relay, when it is off', null, { relayNetworkTransportIP: 'relay' }, {}],
])('permissions and transport: %s', (_, user, flags, expected) => {
  const isAnonymous = user && 'userName' in user && user.id === null;
  const settings = withPermissions(
    createLayerSettings({ editMode: true }),
    user,
    { creatorID: isAnonymous ? null : 'me' },
    flags,
  );
  expect(settings).toEqual({
    ...createLayerSettings(),
    useSecureRelayNetworkTransportIP: false,
    ...expected,
  });
});
