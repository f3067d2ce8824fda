import { Box3, Matrix4, PlaneGeometry, Ray, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { Assets } from '#/renderer/Assets';
import { Materials } from '#/renderer/Materials';
import { PointCloud } from '#/renderer/PointCloud';
import { RenderScene } from '#/renderer/RenderScene';
import {
  BoxGeometryComponent,
  MaterialComponent,
  OutlineComponent,
  Scene,
  SpaceCtxImplementation,
  Transform,
  TransformComponent,
  VisibleComponent,
} from '#/runtime';
import { applySceneDelta } from './applyDeltas';
import { Crop } from './Crop';
import { castView } from './castView';
import { getInitialPose, type Point } from './getInitialPose';

function setUp() {
  const assets = new Assets(
    () => {},
    async (path) => path,
  );
  const renderScene = new RenderScene({
    assets,
    materials: new Materials(),
    cloud: new PointCloud(),
    viewBit: 2,
  });
  const scene = new Scene();
  const addBox = (z: number, type = 'PHYSICAL') => {
    const transform = Transform.fromMatrix(new Matrix4().makeRotationY(Math.PI / 2).setPosition(0, 0, z));
    return scene
      .createEntity()
      .attach(new TransformComponent({ transform }))
      .attach(new BoxGeometryComponent())
      .attach(new MaterialComponent({ type }));
  };
  /** Returns whether the frame must be rendered. */
  const frame = () => {
    renderScene.hasChanged = false;
    applySceneDelta(scene, renderScene);
    scene.clean();
    renderScene.update(0, 1);
    return renderScene.hasChanged;
  };
  return { drawn: renderScene, addBox, frame };
}

test('a cast skips hidden entities, sky, ground, outlines and what the place occludes', () => {
  const { drawn: renderScene, addBox, frame } = setUp();
  const far = addBox(-12);
  addBox(-2).attach(new VisibleComponent({ visible: false }));
  addBox(-4, 'SKYBOX');
  addBox(-6, 'GROUND');
  const near = addBox(-8).attach(new OutlineComponent());
  addBox(-20);
  frame();
  const ray = new Ray(new Vector3(0.1, 0.2, 0), new Vector3(0, 0, -1));
  const hits = castView(ray, renderScene, { distanceAlong: () => 15 });
  expect(hits.map(({ id }) => id)).toEqual([near.id(), far.id()]);
  expect(hits[0]?.point.z).toBeCloseTo(-7.5);
  expect(hits[0]?.normal?.z).toBeCloseTo(1);
});

test('only a visible change triggers a render, and unlit objects cast no shadows', () => {
  const { drawn: renderScene, addBox, frame } = setUp();
  const marker = addBox(0, 'UNLIT').attach(new VisibleComponent({ visible: true }));
  const hidden = addBox(0).attach(new VisibleComponent({ visible: false }));
  expect(frame()).toBe(true);
  expect(renderScene.castsShadows).toBe(false);

  marker.transform().getMutableState();
  marker.get(VisibleComponent).getMutableState().visible = true;
  hidden.transform().getMutableState().transform.position.x = 3;
  expect(frame()).toBe(false);

  hidden.get(VisibleComponent).getMutableState().visible = true;
  expect(frame()).toBe(true);
  expect(renderScene.castsShadows).toBe(true);
  marker.remove();
  expect(frame()).toBe(true);
});

test('the crop is the intersection of both boxes, and follows an update', () => {
  const box = (x: number) => new Matrix4().makeScale(4, 4, 4).setPosition(x, 0, 0);
  const remixParentCrop = JSON.stringify({ transform: box(0).toArray() });
  const space = new SpaceCtxImplementation({ remixParentCrop }, null, true);
  const crop = new Crop(space, () => {});
  const kept = () => [-1, 1, 3].filter((x) => crop.contains(new Vector3(x, 0, 0)));
  expect(kept()).toEqual([-1, 1]);
  space.updateCrop(Transform.fromMatrix(box(2)));
  expect(kept()).toEqual([1]);
  const wall = new PlaneGeometry(100, 100);
  expect(crop.boundsOf(wall)).toEqual(new Box3(new Vector3(0, -2, 0), new Vector3(2, 2, 0)));
});

const [START, MIDDLE, END] = [4, 1, -4].map((z) => ({ x: 0, y: 1.6, z }));
const PATH = [START, MIDDLE, END] as Point[];

test.each<[string, Point[], number, Point | undefined]>([
  ['is where the capture began', PATH, 5, START],
  ['is where the capture came into the crop', PATH, 2, MIDDLE],
  ['is from above without frames', [], 5, undefined],
  ['is from above when the camera never moved inside', PATH, 0, undefined],
])('the first pose %s', (_, frames, cropEnd, start) => {
  const bounds = new Box3(new Vector3(-5, 0, -5), new Vector3(5, 4, 5));
  const place = { bounds, isInsideCrop: ({ z }: Vector3) => z < cropEnd };
  const { eye, target } = getInitialPose(frames, place, { fov: 70, aspect: 0.5 });
  if (start) expect([{ ...eye }, target.z < start.z]).toEqual([start, true]);
  else expect(eye.y).toBeGreaterThan(bounds.max.y);
});
