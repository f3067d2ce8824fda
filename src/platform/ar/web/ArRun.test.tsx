import { PerspectiveCamera } from 'three';
import { expect, test } from 'vitest';
import type { PointCloud } from '#/renderer/PointCloud';
import type { ArRenderer } from './ArRenderer';
import { ArRun } from './ArRun';
import type { DeviceCamera } from './DeviceCamera';

test('a session fails when its camera is switched off', () => {
  const track = new EventTarget();
  const camera: Partial<DeviceCamera> = {
    onEnd: (listener) => track.addEventListener('ended', listener),
    onMute() {},
    close() {},
  };
  const events: string[] = [];
  const renderer = { stage: { camera: new PerspectiveCamera() } } as ArRenderer;
  const cloud: Partial<PointCloud> = { clear() {} };
  const run = new ArRun(renderer, cloud as PointCloud, (event) => events.push(event));
  run.attachCamera(camera as DeviceCamera);
  track.dispatchEvent(new Event('ended'));
  expect(events).toEqual(['DID_FAIL_WITH_ERROR']);
  run.dispose();
});
