import { expect, test } from 'vitest';
import { Euler, Matrix4, Quaternion, Vector3 } from '#/runtime';
import { CameraController } from './CameraController';
import type { CameraImplementation } from './CameraImplementation';
import { CameraIterator } from './CameraIterator';

const rotation = new Quaternion().setFromEuler(new Euler(0, 1, 0));

function setUp() {
  const iterator = new CameraIterator();
  const camera = iterator.createCamera('Drone');
  camera.setPosition(new Vector3(1, 2, 3));
  camera.setQuaternion(rotation);
  camera.setProjection(1, 50, 0.7);
  return { iterator, camera };
}

/** Returns the active camera. */
function activeCamera(iterator: CameraIterator): CameraImplementation {
  let active!: CameraImplementation;
  const listener = (camera: CameraImplementation) => {
    active = camera;
  };
  iterator.addCameraTransformListener(listener);
  iterator.removeCameraTransformListener(listener);
  return active;
}

test('released cameras leave gaps', () => {
  const { iterator, camera } = setUp();
  const last = iterator.createCamera('Last');
  const unlisted = iterator.createCamera('Unlisted', true);
  iterator.releaseCamera(camera);
  const first = iterator.getDefaultCamera();
  expect(iterator.getNextCamera(first)).toBe(last);
  expect(iterator.getPreviousCamera(last)).toBe(first);
  expect(iterator.getPreviousCamera(first)).toBe(last);
  expect([unlisted.id, iterator.getNextCamera(unlisted), iterator.getCamera(1)]).toEqual([-1, null, null]);
  expect(iterator.createCamera('New').id).toBe(3);
  const names: string[] = [];
  iterator.forEach((entry) => {
    names.push(entry.getName());
  });
  expect(names).toEqual(['Default', 'Last', 'New']);
});

test('the camera below takes over the view of a popped one', () => {
  const { iterator, camera } = setUp();
  const first = iterator.getDefaultCamera();
  expect(activeCamera(iterator)).toBe(first);
  iterator.popCamera(first);
  expect(activeCamera(iterator)).toBe(first);
  expect(() => iterator.popCamera(camera)).toThrow('CameraIterator: camera being removed is not active');
  iterator.pushCamera(camera);
  iterator.popCamera(first);
  expect([activeCamera(iterator), first.position.x]).toEqual([camera, 0]);
  iterator.popCamera(camera);
  expect(activeCamera(iterator)).toBe(first);
  expect(first.equals(camera)).toBe(true);
});

test("a camera animates to another's view", () => {
  const { iterator, camera } = setUp();
  const animated = iterator.createCamera('Gliding');
  animated.lerp(camera, 0);
  expect(animated.position.x).toBe(0);
  animated.lerp(camera, 0.5);
  expect([animated.position.x, animated.far, animated.quaternion.angleTo(rotation)]).toEqual([
    0.5,
    525,
    expect.closeTo(0.5),
  ]);
  animated.lerp(camera, 1);
  expect(animated.compareTransform(camera.position, camera.quaternion)).toBe(true);
  expect(animated.fov).toBe(0.7);
});

test('a flipped camera is rotated by 180°', () => {
  const { camera } = setUp();
  camera.setFlipZ(true);
  expect(camera.getQuaternion(new Quaternion()).angleTo(rotation)).toBeCloseTo(Math.PI);
  expect(camera.getQuaternion(new Quaternion(), false).equals(rotation)).toBe(true);
  const position = new Vector3().setFromMatrixPosition(camera.getWorldMatrix(new Matrix4(), true));
  expect(position.toArray()).toEqual([expect.closeTo(-1), 2, expect.closeTo(-3)]);
});

test('the controller shows a camera, or follows it from behind and above', () => {
  const { iterator, camera } = setUp();
  const controller = new CameraController(iterator);
  controller.setMainCameraToNext();
  iterator.animationTick(0);
  expect(controller.currentCameraName()).toBe('Drone');
  expect(activeCamera(iterator).equals(camera)).toBe(true);

  controller.toggleThirdPersonMode();
  controller.toggleThirdPersonMode();
  expect(controller.cameraModeName()).toBe('Cam: Tight');
  iterator.animationTick(0);
  const follower = activeCamera(iterator);
  const offset = camera.position.clone().sub(follower.position);
  expect(offset.length()).toBeCloseTo(3);
  expect(offset.y).toBeCloseTo(-1.3416, 4);
  expect(new Vector3(0, 0, -1).applyQuaternion(follower.quaternion).angleTo(offset)).toBeCloseTo(0);
  const forward = new Vector3(0, 0, -1).applyQuaternion(rotation);
  expect(offset.setY(0).angleTo(forward)).toBeCloseTo(0);

  controller.toggleThirdPersonMode();
  expect(controller.cameraModeName()).toBe('Default');
});
