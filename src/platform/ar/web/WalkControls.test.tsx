import { PerspectiveCamera, Vector3 } from 'three';
import { expect, test } from 'vitest';
import type { Surfaces } from './Surfaces';
import { WalkControls } from './WalkControls';

/** An infinite floor without walls. */
const ground = {
  cast: ({ direction }: { direction: Vector3 }) => (direction.y < 0 ? { point: new Vector3() } : undefined),
} as unknown as Surfaces;

test('walks in the camera direction, also after the device rotates', () => {
  const controls = new WalkControls(
    () => true,
    () => {},
  );
  controls.enter(ground, new Vector3(0, 1.6, 0), new Vector3(0, 1.6, -1));
  const orientDevice = (alpha: number) =>
    window.dispatchEvent(Object.assign(new Event('deviceorientation'), { alpha, beta: 90, gamma: 0 }));
  const camera = new PerspectiveCamera();
  const walk = () => {
    for (let frame = 0; frame < 60; frame++) controls.update(1 / 60, camera);
    const start = controls.position.clone();
    window.dispatchEvent(new KeyboardEvent('keydown', { code: 'KeyW' }));
    for (let frame = 0; frame < 60; frame++) controls.update(1 / 60, camera);
    window.dispatchEvent(new KeyboardEvent('keyup', { code: 'KeyW' }));
    const direction = controls.position.clone().sub(start).normalize();
    return direction.dot(camera.getWorldDirection(new Vector3()));
  };
  orientDevice(10);
  expect(walk()).toBeCloseTo(1);
  orientDevice(100);
  expect(walk()).toBeCloseTo(1);
  controls.dispose();
});
