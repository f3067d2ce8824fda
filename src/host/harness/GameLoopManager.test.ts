import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { AssetLib, Scene, type ViewUpdateInfo } from '#/runtime';
import { GameLoopManager } from './GameLoopManager';

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => {});
});

afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

function start({ isActive = true, fixedFrameTime = 20 } = {}) {
  const calls: string[] = [];
  const info = { name: 'room', assetLib: new AssetLib(), scene: new Scene() };
  const harness = {
    step: () => void calls.push('step'),
    pauseEmitter: () => void calls.push('pause'),
    resumeEmitter: () => void calls.push('resume'),
    getViewUpdateInfo: () => info,
    isActive: () => isActive,
  };
  let callback: (time: number) => void = () => {};
  const updates: Array<ViewUpdateInfo & { ms: number; settle(): void }> = [];
  const view = {
    requestAnimationFrame(next: typeof callback) {
      callback = next;
      return 1;
    },
    cancelAnimationFrame: vi.fn(),
    updateView: (ms: number, sent: ViewUpdateInfo) => {
      calls.push('update');
      return new Promise<void>((settle) => updates.push({ ...sent, ms, settle }));
    },
  };
  info.scene.createEntity();
  const loop = new GameLoopManager(harness, view, fixedFrameTime);
  loop.start();
  const settle = async () => {
    updates.at(-1)?.settle();
    await vi.advanceTimersByTimeAsync(0);
  };
  return { loop, calls, info, harness, view, updates, settle, frame: () => callback(0) };
}

test('one view update runs at a time; frames that arrive meanwhile are dropped', async () => {
  const { loop, calls, frame, settle, updates } = start();
  expect(calls).toEqual(['step', 'pause', 'update']);
  frame();
  expect(loop.numDroppedFrames).toBe(1);
  await settle();
  frame();
  expect(calls).toEqual(['step', 'pause', 'update', 'resume', 'step', 'pause', 'update']);
  expect([loop.numSteps, loop.elapsedTime(), updates.at(-1)?.ms]).toEqual([2, 40, 20]);

  let hasStopped = false;
  loop.stop().then(() => {
    hasStopped = true;
  });
  frame();
  await vi.advanceTimersByTimeAsync(1000);
  expect([loop.numSteps, hasStopped]).toEqual([2, false]);
  await settle();
  await vi.advanceTimersByTimeAsync(200);
  expect(hasStopped).toBe(true);
});

test('no frame time is negative, even if the clock is set back', async () => {
  const { frame, settle, updates } = start({ fixedFrameTime: -1 });
  for (const ms of [20, -3_600_000, 20]) {
    await settle();
    vi.setSystemTime(Date.now() + ms);
    frame();
  }
  expect(updates.map(({ ms }) => ms)).toEqual([0, 20, 0, 20]);
});

test('changes are sent once, even if the view rejects them', async () => {
  const { info, view, frame, settle, calls } = start();
  expect(info.scene.hasAnyDirtiness()).toBe(false);
  await settle();
  info.scene.createEntity();
  view.updateView = () => {
    throw new Error('serialization failed');
  };
  frame();
  await settle();
  expect(info.scene.hasAnyDirtiness()).toBe(false);
  expect(calls.at(-1)).toBe('resume');
});

test('an inactive layer keeps its changes for later', () => {
  const { info, updates } = start({ isActive: false });
  expect(updates[0]).toMatchObject({ name: 'room', assetLib: null, scene: null });
  expect(info.scene.hasAnyDirtiness()).toBe(true);
  expect(info.assetLib.delta().empty()).toBe(false);
});

test("a failing layer's frame is still rendered", () => {
  const { harness, settle, frame, calls } = start();
  harness.step = () => {
    throw new Error('a layer fails');
  };
  return settle().then(() => {
    frame();
    expect(calls.slice(-2)).toEqual(['pause', 'update']);
    expect(console.error).toHaveBeenCalledWith('Error in game tick! - ', new Error('a layer fails'));
  });
});
