/*
 * Drives `Scan` through its life cycle with mocked device calls and checks what becomes of the
 * recording: reported through `onEnd`, deleted, or left as it is. Each test takes a fresh scan
 * from `start`, whose mocks succeed and report plenty of storage by default, and overrides single
 * answers to provoke a failure.
 */
import { expect, test, vi } from 'vitest';
import { captureLimits } from './captureLimits';
import { Scan } from './Scan';

function start() {
  const mocks = {
    beginMapping: vi.fn(async () => 'video'),
    endMapping: vi.fn(async () => {}),
    hasVideo: vi.fn(async () => true),
    deleteSession: vi.fn(async () => {}),
    resetSession: vi.fn(),
    freeSpace: vi.fn(async () => 1e12),
    onEnd: vi.fn(),
    onEmpty: vi.fn(),
  };
  // The mocks are returned next to the scan so that a test can change an answer between two steps.
  return { ...mocks, scan: new Scan(mocks) };
}

/**
 * The last row below sits just inside the limits: one frame under the maximum, and exactly
 * 300,000,000 free bytes. One byte less ends the recording.
 */
const { maxFrames } = captureLimits;

test.each([
  ['the frame limit is reached', { frames: maxFrames }, 'FRAMES_EXCEEDED'],
  ['the storage runs out', { frames: 3, freeSpace: 299_999_999 }, 'STORAGE_EXCEEDED'],
  ['the app goes to the background', { isInBackground: true }, 'APP_INTERUPTED'],
  ['the camera fails', { hasCameraFailed: true }, 'CAMERA_FAILED'],
  ['the recording fails', { frames: 3, hasRecordingFailed: true }, 'RECORDING_FAILED'],
  ['all limits are met', { frames: maxFrames - 1, freeSpace: 300_000_000 }, undefined],
])('stop reason when %s', async (_, conditions, reason) => {
  const { scan, onEnd } = start();
  // The phase is still 'ready', so this must have no effect, even with a condition that would end
  // a recording.
  scan.check(conditions);
  await scan.begin();
  scan.check(conditions);
  // The check before this one has already moved the phase to 'ending', so this one is ignored and
  // `onEnd` is called once.
  scan.check(conditions);
  // Waits for an ending that is under way. In the last row the capture still runs, so `leave` ends
  // it, without calling `onEnd`.
  await scan.leave();
  if (reason) expect(onEnd).toHaveBeenCalledExactlyOnceWith('video', reason);
  else expect(onEnd).not.toHaveBeenCalled();
});

test('free storage is checked while recording', async () => {
  vi.useFakeTimers();
  const { scan, onEnd, freeSpace } = start();
  await scan.begin();
  // Long enough for three checks, at 3, 6 and 9 seconds, which all find the default 1e12 bytes.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(onEnd).not.toHaveBeenCalled();
  freeSpace.mockResolvedValue(0);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(onEnd).toHaveBeenCalledExactlyOnceWith('video', 'STORAGE_EXCEEDED');
  // The interval has to be cleared with the capture, or it would go on asking for the free space.
  expect(vi.getTimerCount()).toBe(0);
  vi.useRealTimers();
});

test('a recording is kept unless the user discards it', async () => {
  const failed = start();
  failed.endMapping.mockRejectedValue(new Error('write failed'));
  await failed.scan.begin();
  // Stopping fails, but `hasVideo` still reports a recording, so the capture is reset and handed
  // over as usual.
  await failed.scan.end('NORMAL');
  expect(failed.resetSession).toHaveBeenCalledWith('video');
  expect(failed.onEnd).toHaveBeenCalledWith('video', 'NORMAL');

  const unmounted = start();
  await unmounted.scan.begin();
  // Leaving stops the recorder and deletes nothing.
  await unmounted.scan.leave();
  expect(unmounted.endMapping).toHaveBeenCalledTimes(1);
  expect(unmounted.deleteSession).not.toHaveBeenCalled();

  const discarded = start();
  await discarded.scan.begin();
  await discarded.scan.discard();
  expect(discarded.deleteSession).toHaveBeenCalledWith('video');
  expect(discarded.onEnd).not.toHaveBeenCalled();

  // It ends by itself while the user is asked.
  const interrupted = start();
  await interrupted.scan.begin();
  interrupted.scan.check({ isInBackground: true });
  // `check` has started the ending without anyone waiting for it. `discard` waits for that same
  // ending, and the flag it sets keeps `onEnd` from being called.
  await interrupted.scan.discard();
  expect(interrupted.deleteSession).toHaveBeenCalledWith('video');
  expect(interrupted.onEnd).not.toHaveBeenCalled();
});

test('a recording of which nothing could be stored is deleted, and the next one can begin', async () => {
  const { scan, hasVideo, deleteSession, onEmpty, onEnd } = start();
  // Only the first answer is false, so the second recording on the same scan is kept.
  hasVideo.mockResolvedValueOnce(false);
  await scan.begin();
  await scan.end('RECORDING_FAILED');
  expect(deleteSession).toHaveBeenCalledWith('video');
  expect(onEmpty).toHaveBeenCalledTimes(1);
  expect(onEnd).not.toHaveBeenCalled();
  await scan.begin();
  await scan.end('NORMAL');
  expect(onEnd).toHaveBeenCalledWith('video', 'NORMAL');
});

test('a failed start can be retried', async () => {
  const { scan, beginMapping, endMapping, onEnd } = start();
  beginMapping.mockRejectedValueOnce(new Error('busy'));
  await expect(scan.begin()).rejects.toThrow('busy');
  // The camera may run although the start was rejected, so it is stopped before `begin` passes the
  // error on. The phase is 'ready' again, and the next `begin` is not ignored.
  expect(endMapping).toHaveBeenCalled();
  await scan.begin();
  await scan.end('NORMAL');
  expect(onEnd).toHaveBeenCalledWith('video', 'NORMAL');
});
