/*
 * Drives the controllers through emitted events, without a renderer, and reads the results from
 * the scene's components. The first test steps the smoothing in frames of half its duration; the
 * second takes one avatar through normal use, VR and removal.
 */
import { expect, test } from 'vitest';
import { MockUAPI } from '#/host/mocks/MockUAPI';
import {
  GLTFModelComponent,
  InputEmitter,
  LocalLayerSimulator,
  Matrix4,
  Scene,
  TransformComponent,
  Vector3,
  VisibleComponent,
} from '#/runtime';
import { createLookAtCamera } from '../testing/gestures';
import { AvatarComponent } from './AvatarComponent';
import { AvatarController } from './AvatarController';
import { TransformSmoothingComponent } from './TransformSmoothingComponent';
import { TransformSmoothingController } from './TransformSmoothingController';
import { VRController } from './VRController';

test("a peer's entity interpolates from the pose on screen to each received pose, then stops", () => {
  const scene = new Scene();
  const emitter = new InputEmitter();
  new TransformSmoothingController(scene).mount(emitter);
  const entity = scene
    .createEntity()
    .attach(new TransformComponent())
    .attach(new TransformSmoothingComponent());
  scene.clean();
  /** Runs a frame of half the smoothing time. */
  const frame = (receivedX?: number) => {
    if (receivedX !== undefined) entity.transform().setPosition(new Vector3(receivedX, 0, 0));
    emitter.emit('LIFECYCLE_UPDATE', { deltaTime: 0.085 });
    scene.clean();
    return entity.transform().getPosition(new Vector3()).x;
  };
  // The entity is still owned here, so its positions appear unchanged.
  expect([frame(1), frame(2)]).toEqual([1, 2]);
  // Gives the entity to another actor, so that later position changes count as received.
  entity._owner = 7;
  // The first pose has nothing to start from and shows at once. Then 0 to 8 gives 4 after half the
  // time, 12 arrives and 4 to 12 gives 8, and the next frame reaches 12.
  expect([frame(0), frame(8), frame(12), frame(), frame()]).toEqual([0, 4, 8, 12, 12]);
  // By now 255 ms have been counted, more than the 170 ms duration, so this frame must write
  // nothing.
  emitter.emit('LIFECYCLE_UPDATE', { deltaTime: 0.085 });
  expect(scene.hasAnyDirtiness()).toBe(false);
});

test('the avatar follows the camera, changes with VR, and is removed when its user leaves', () => {
  const api = new MockUAPI();
  const scene = new Scene();
  const simulator = new LocalLayerSimulator(scene);
  const avatars = new AvatarController();
  avatars.mount(api, simulator);
  new VRController(avatars).mount(api.inputEmitter, scene, false);
  const camera = createLookAtCamera([0, 0, 5], [0, 0, 0]);
  const avatarZ = () => {
    api.inputEmitter.emit('VIEWPORT_UPDATED', camera);
    return scene.tryGetFirstWithComponent(AvatarComponent)?.transform().getPosition(new Vector3()).z;
  };
  avatars.enableAvatar(true);
  // The camera is at z = 5 and the avatar 0.1 behind it.
  expect(avatarZ()).toBeCloseTo(5.1);

  api.inputEmitter.emit('VR_ENTER');
  api.inputEmitter.emit('CONTROLLERS_UPDATE', { transforms: [null, new Matrix4()] });
  // The VR offset puts the avatar 0.1 in front of the camera. The two models are the avatar and
  // the right hand; the left got no matrix, so it was not created.
  expect([avatarZ(), scene.componentCount(GLTFModelComponent)]).toEqual([expect.closeTo(4.9), 2]);
  api.inputEmitter.emit('VR_EXIT');
  expect(avatarZ()).toBeUndefined();
  // The hand is the only entity here with a `VisibleComponent`; it must be hidden, not removed.
  expect(scene.tryGetFirstWithComponent(VisibleComponent)?.get(VisibleComponent).state().visible).toBe(false);

  // Stand for the avatars of two other users, of which only the one named after the leaving actor
  // may go.
  for (const name of ['avatar_2', 'avatar_3'])
    scene.createEntity({ name }).attach(AvatarComponent.create(''));
  simulator.emit('ACTOR_LEFT', 2);
  expect(scene.tryGetFirstWithComponent(AvatarComponent)?.name()).toBe('avatar_3');
});
