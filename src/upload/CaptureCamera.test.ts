import { afterEach, expect, test, vi } from 'vitest';
import { makeEmitter } from '#/platform/ar/emitter';
import { makeOxlView } from '#/platform/ar/makeOxlView';
import type { ArModule } from '#/platform/ar/types';
import { CaptureCamera } from './CaptureCamera';

const warnings = vi.spyOn(console, 'warn').mockImplementation(() => {});
afterEach(() => warnings.mockClear());

function start(module: Partial<ArModule> = {}) {
  const emitter = makeEmitter();
  const ar = makeOxlView(
    {
      startARWithConfiguration: vi.fn(),
      stopAR: vi.fn(),
      startSensorCapture: vi.fn(async () => {}),
      stopSensorCapture: vi.fn(async () => {}),
      ...module,
    } as Partial<ArModule> as ArModule,
    () => emitter,
    true,
  );
  const camera = new CaptureCamera(ar);
  camera.connect();
  const { startAR, stopAR, beginVideoMapping, endVideoMapping } = camera.getValue();
  return { emitter, camera, startAR, stopAR, beginVideoMapping, endVideoMapping, state: camera.getValue };
}

test('the session state follows start, tracking events, failure and stop', () => {
  const { emitter, startAR, stopAR, state } = start();
  expect(stopAR).toThrow('Stopping AR when it wasnt started!');
  emitter.emit('CAMERA_DID_CHANGE_TRACKING_STATE', { state: 'normal', reason: 'none' });
  expect(state().sessionState).toBeNull();
  startAR();
  expect(startAR).toThrow('Starting AR when it already exists!');
  expect(state().sessionState).toEqual({ state: 'Starting', reason: 'Just invoked' });
  emitter.emit('CAMERA_DID_CHANGE_TRACKING_STATE', { state: 'normal', reason: 'none' });
  expect(state().sessionState).toEqual({ state: 'normal', reason: 'none' });
  emitter.emit('DID_FAIL_WITH_ERROR', { message: 'no camera' });
  expect(state().sessionState).toEqual({ state: 'failure', reason: 'no camera' });
  stopAR();
  expect(state().sessionState).toBeNull();
});

test('a synchronous camera failure is kept', () => {
  const { emitter, startAR, state } = start({
    startARWithConfiguration: () => emitter.emit('DID_FAIL_WITH_ERROR', { message: 'absent' }),
  });
  startAR();
  expect(state().sessionState?.state).toBe('failure');
});

test('keyframes raise the progress, packets of other sessions do not', async () => {
  const { emitter, beginVideoMapping, endVideoMapping, state } = start();
  const packets: unknown[] = [];
  emitter.addListener('TARSEN_PACKET_WRITTEN', (packet) => packets.push(packet));
  await beginVideoMapping('v', 's');
  for (let i = 0; i < 3; i++) emitter.emit('TARSEN_KEYFRAME_ACCEPTED');
  emitter.emit('TARSEN_PACKET_WRITTEN', { sessionHandle: 5, packetNumber: 9 });
  expect(state().mappingState).toEqual({ progress: 3, nativeHandle: -1 });
  expect(packets[2]).toEqual({ sessionHandle: -1, packetNumber: 3 });
  await endVideoMapping();
  emitter.emit('TARSEN_KEYFRAME_ACCEPTED');
  expect(state().mappingState).toBeNull();
});

test.each([
  ['while the first start is under way', false],
  ['while the first recording runs', true],
])('a second start %s is refused, and the first can still be ended', async (_, waits) => {
  const stopSensorCapture = vi.fn(async () => {});
  const { beginVideoMapping, endVideoMapping, state } = start({ stopSensorCapture });
  await expect(endVideoMapping()).rejects.toThrow('endMapping called without an active session!');
  const first = beginVideoMapping('v', 's');
  if (waits) await first;
  await expect(beginVideoMapping('v', 's')).rejects.toThrow('beginVideo called twice');
  const ends = await Promise.allSettled([endVideoMapping(), endVideoMapping()]);
  expect(ends.map(({ status }) => status)).toEqual(['fulfilled', 'rejected']);
  expect(stopSensorCapture).toHaveBeenCalledTimes(1);
  expect(state().mappingState).toBeNull();
});

test('native failures reject, and the next recording can start', async () => {
  const startSensorCapture = vi.fn(async () => {}).mockRejectedValueOnce(new Error('busy'));
  const stopSensorCapture = async () => {
    throw new Error('torn');
  };
  const { beginVideoMapping, endVideoMapping, state } = start({ startSensorCapture, stopSensorCapture });
  await expect(beginVideoMapping('v', 's')).rejects.toThrow('busy');
  await expect(endVideoMapping()).rejects.toThrow('busy');
  await beginVideoMapping('v', 's');
  await expect(endVideoMapping()).rejects.toThrow('Error stopping sensor capture!');
  expect(state().mappingState).toBeNull();
});
