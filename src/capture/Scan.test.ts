import { expect, test, vi } from 'vitest';
import { captureLimits } from './captureLimits';
import { Scan } from './Scan';

function start() {
  const doubles = {
    beginMapping: vi.fn(async () => 'video'),
    endMapping: vi.fn(async () => {}),
    deleteSession: vi.fn(async () => {}),
    resetSession: vi.fn(),
    freeSpace: vi.fn(async () => 1e12),
    onEnd: vi.fn(),
  };
  return { ...doubles, scan: new Scan(doubles) };
}

const { maxFrames, leastFreeSpace } = captureLimits;

test.each([
  ['the frames are as many as there may be', { frames: maxFrames }, 'FRAMES_EXCEEDED'],
  ['the storage runs out', { frames: 3, freeSpace: leastFreeSpace - 1 }, 'STORAGE_EXCEEDED'],
  ['the app goes to the background', { isInBackground: true }, 'APP_INTERUPTED'],
  ['the camera fails', { hasCameraFailed: true }, 'APP_INTERUPTED'],
  ['nothing speaks against it', { frames: maxFrames - 1, freeSpace: leastFreeSpace }, undefined],
])("stop reason when %s", async (_, situation, reason) => {
  const { scan, onEnd } = start();
  scan.check(situation);
  await scan.begin();
  scan.check(situation);
  scan.check(situation);
  await scan.leave();
  if (reason) expect(onEnd).toHaveBeenCalledExactlyOnceWith('video', reason);
  else expect(onEnd).not.toHaveBeenCalled();
});

test('free storage is checked while recording', async () => {
  vi.useFakeTimers();
  const { scan, onEnd, freeSpace } = start();
  await scan.begin();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(onEnd).not.toHaveBeenCalled();
  freeSpace.mockResolvedValue(0);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(onEnd).toHaveBeenCalledExactlyOnceWith('video', 'STORAGE_EXCEEDED');
  expect(vi.getTimerCount()).toBe(0);
  vi.useRealTimers();
});

test('a recording is kept unless the user discards it', async () => {
  const torn = start();
  torn.endMapping.mockRejectedValue(new Error('torn'));
  await torn.scan.begin();
  await torn.scan.end('NORMAL');
  expect(torn.resetSession).toHaveBeenCalledWith('video');
  expect(torn.onEnd).toHaveBeenCalledWith('video', 'NORMAL');

  const left = start();
  await left.scan.begin();
  await left.scan.leave();
  expect(left.endMapping).toHaveBeenCalledTimes(1);
  expect(left.deleteSession).not.toHaveBeenCalled();

  const discarded = start();
  await discarded.scan.begin();
  await discarded.scan.discard();
  expect(discarded.deleteSession).toHaveBeenCalledWith('video');
  expect(discarded.onEnd).not.toHaveBeenCalled();
});

test('a failed start can be retried', async () => {
  const { scan, beginMapping, endMapping, onEnd } = start();
  beginMapping.mockRejectedValueOnce(new Error('busy'));
  await expect(scan.begin()).rejects.toThrow('busy');
  expect(endMapping).toHaveBeenCalled();
  await scan.begin();
  await scan.end('NORMAL');
  expect(onEnd).toHaveBeenCalledWith('video', 'NORMAL');
});
