import { Box3, Euler, PerspectiveCamera, Quaternion, Vector3 } from 'three';
import { expect, onTestFinished, test } from 'vitest';
import { ViewerControls } from './ViewerControls';

const EYE = new Vector3(1, 1.6, 4);
const NO_KEYS = new Set<string>();

function setUp() {
  const camera = new PerspectiveCamera();
  const bounds = new Box3(new Vector3(-5, 0, -5), new Vector3(5, 4, 5));
  const controls = new ViewerControls(camera, document.createElement('div'), {
    bounds,
    distanceAlong: () => 3,
  });
  onTestFinished(() => controls.dispose());
  controls.lookAt(EYE, new Vector3(0, 1, 0));
  const run = (frames = 300, keys = NO_KEYS) => {
    for (let i = 0; i < frames; i++) controls.update(1 / 60, keys);
  };
  const aimsAt = (point: Vector3) =>
    camera.getWorldDirection(new Vector3()).angleTo(point.clone().sub(camera.position));
  return { camera, controls, run, aimsAt };
}

test.each([true, false])(
  'a pose that is set while enabled is %s reads back, and stays afterwards',
  (isEnabled) => {
    const { controls, run } = setUp();
    controls.moveDestinationTargetBy(new Vector3(2, 0, 0));
    run(3);
    // Below the floor, out of bounds and rolled: a pose that the controls cannot produce.
    const position = new Vector3(40, -3, 2);
    const quaternion = new Quaternion().setFromEuler(new Euler(0.4, 2, 0.3));
    controls.setEnabled(isEnabled);
    controls.setQuaternion(quaternion);
    controls.setPosition(position);
    run(5);
    controls.setEnabled(true);
    run();
    expect(controls.getPosition(new Vector3())).toEqual(position);
    expect(controls.getQuaternion(new Quaternion()).toArray()).toEqual(quaternion.toArray());
  },
);

test('disabling the controls ends a transition, and keys do nothing while they are disabled', () => {
  const { camera, controls, run } = setUp();
  controls.moveDestinationTargetBy(new Vector3(2, 0, 0));
  run(5);
  const position = camera.position.clone();
  controls.setEnabled(false);
  run(30, new Set(['KeyW']));
  controls.setEnabled(true);
  run();
  expect(camera.position).toEqual(position);
});

test('first person keeps the pose, turns on the spot and walks on the level', () => {
  const { camera, controls, run } = setUp();
  const { quaternion } = controls.pose();
  controls.setFlying(true);
  run();
  expect(camera.quaternion.angleTo(quaternion)).toBeCloseTo(0);
  run(30, new Set(['KeyQ']));
  expect(camera.position.distanceTo(EYE)).toBeCloseTo(0);
  expect(camera.quaternion.angleTo(quaternion)).toBeGreaterThan(0.2);
  run(60, new Set(['ArrowUp']));
  expect(camera.position.distanceTo(EYE)).toBeGreaterThan(1);
  expect(camera.position.y).toBeCloseTo(EYE.y);
});

test.each([false, true])('a focus waits for the first input, then glides (first person: %s)', (isFlying) => {
  const { camera, controls, run, aimsAt } = setUp();
  const point = new Vector3(4, 0.5, 0);
  controls.setFlying(isFlying);
  controls.focusOnObject(point);
  run();
  const before = aimsAt(point);
  expect(before).toBeGreaterThan(0.5);

  window.dispatchEvent(new Event('pointerdown'));
  controls.focusOnObject(point);
  run(1);
  expect(aimsAt(point)).toBeGreaterThan(before * 0.9);
  run();
  expect(aimsAt(point)).toBeCloseTo(0);
  expect(camera.position.distanceTo(EYE)).toBeCloseTo(0);
});
