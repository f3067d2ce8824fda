import { afterEach, expect, test } from 'vitest';
import type { OxlView } from '#/platform/ar/types';
import {
  AssetCacheManager,
  AssetLib,
  AudioComponent,
  BoxGeometryComponent,
  CameraComponent,
  InstancedGeometryComponent,
  MaterialComponent,
  Quaternion,
  Scene,
  Transform,
  TransformComponent,
  Vector3,
} from '#/runtime';
import { MockOXLView } from '../mocks/MockOXLView';
import { NativeView } from './NativeView';

afterEach(() => {
  AssetCacheManager._singleton = null;
});

function createRenderer(scene: Scene | null, assetLib: AssetLib | null) {
  const updates: string[][] = [];
  const module = {
    ...MockOXLView,
    updateView: async (...values: string[]) => updates.push(values),
  } as unknown as OxlView;
  const view = new NativeView(module);
  return () => {
    view.updateView(16, { name: 'room', scene, assetLib });
    scene?.clean();
    assetLib?.clean();
    const [room, materials = '', changes = ''] = updates.at(-1) ?? [];
    return { room, materials: materials && JSON.parse(materials), changes: changes && JSON.parse(changes) };
  };
}

test('the renderer receives each rendered change once', () => {
  const scene = new Scene();
  const assetLib = new AssetLib();
  const renderFrame = createRenderer(scene, assetLib);
  scene._setActorNumber(1);
  const box = scene
    .createEntity()
    .attach(
      new TransformComponent({
        transform: Transform.fromQuaternion(new Quaternion(0, 1, 0, 0)),
        parent: 65538,
      }),
    )
    .attach(BoxGeometryComponent.create(1, 2))
    .attach(MaterialComponent.createFromColor(0xffaa00))
    .attach(new AudioComponent());
  const sky = scene.createEntity().attach(new MaterialComponent({ type: 'SKYBOX' }));
  scene._createEntityWithIDAndOptions(2 ** 31 + 1).attach(new CameraComponent());
  scene._time = 0.5;

  const cube = { height: 2, depth: 1, width: 1, widthSegments: 1, heightSegments: 1, depthSegments: 1 };
  const pose = {
    position: { x: 0, y: 0, z: 0 },
    quaternion: { x: 0, y: 1, z: 0, w: 0 },
    scale: { x: 1, y: 1, z: 1 },
  };
  const first = renderFrame();
  expect(first.changes).toEqual({
    jsonDelta: {
      new: {
        TransformComponent: { 65537: { transform: pose, parent: 65538, coordinateSystem: null } },
        BoxGeometryComponent: { 65537: cube },
        MaterialComponent: { 65537: { type: 'PHYSICAL', baseColor: 0xffaa00 } },
        CameraComponent: { 2147483649: CameraComponent.schema },
      },
      changed: {},
      deleted: {},
    },
    sceneTime: 0.5,
  });
  expect(first.materials.changedMaterials).toContainEqual({ type: 'UNLIT' });

  const emptyDelta = { new: {}, changed: {}, deleted: {} };
  expect(renderFrame()).toEqual({
    room: 'room',
    materials: '',
    changes: { jsonDelta: emptyDelta, sceneTime: 0.5 },
  });

  box.transform().setPosition(new Vector3(Number.NaN, 0, 0));
  sky.remove();
  box.detach(BoxGeometryComponent);
  box.detach(AudioComponent);
  const { changed, deleted } = renderFrame().changes.jsonDelta;
  expect(changed.TransformComponent[65537].transform.position).toEqual({ x: null, y: 0, z: 0 });
  expect(deleted).toEqual({ BoxGeometryComponent: ['65537'] });
});

test('instance rotations are serialized with named components', () => {
  const scene = new Scene();
  const renderFrame = createRenderer(scene, null);
  const strokes = new InstancedGeometryComponent();
  strokes.addInstance({ transform: new Transform(), uniforms: { p0: new Vector3(1, 2, 3) } });
  scene.createEntity().attach(strokes);
  const [state] = Object.values(renderFrame().changes.jsonDelta.new.InstancedGeometryComponent);
  expect(state).toMatchObject({
    transforms: [{ quaternion: { x: 0, y: 0, z: 0, w: 1 } }],
    uniforms: [{ p0: { x: 1, y: 2, z: 3 } }],
    unusedIDs: [],
  });
});

test('without a scene only the room name is sent', () => {
  expect(createRenderer(null, null)()).toEqual({ room: 'room', materials: '', changes: '' });
});
