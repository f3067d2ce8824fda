import { Matrix4, Vector3 } from 'three';
import { afterEach, expect, test, vi } from 'vitest';
import { InputEmitter } from '../input/InputEmitter';
import { Camera } from '../render/Camera';
import { CoordinateSystemComponent } from '../scene/CoordinateSystemComponent';
import { Scene } from '../scene/Scene';
import { Transform } from '../scene/Transform';
import { TransformComponent } from '../scene/TransformComponent';
import { LocalLayerSimulator } from '../simulation/LocalLayerSimulator';
import { ApplicationContext } from './ApplicationContext';
import { NimbrelAPI } from './NimbrelAPI';
import type { PlatformContext, TrackingListener } from './PlatformContext';
import type { MapDataServiceInterface } from './SpaceCtx';
import { SpaceCtxImplementation } from './SpaceCtxImplementation';
import { SpecialEntityManager } from './SpecialEntityManager';
import { ViewModes, ViewUtils } from './ViewUtils';

afterEach(() => vi.unstubAllGlobals());

/** The API of a layer on a device whose AR session names its coordinate system "DEVICE". */
function makeApi(localCoordinateSystem = 'DEVICE') {
  const listeners = new Set<TrackingListener>();
  const platformContext = {
    ar: {
      globalCoordinateSystem: () => 'MAP',
      localCoordinateSystem: () => localCoordinateSystem,
      onTrackingUpdated: (listener: TrackingListener) => listeners.add(listener),
      removeTrackingUpdated: (listener: TrackingListener) => listeners.delete(listener),
    },
    viewUtils: new ViewUtils(),
  } as unknown as PlatformContext;
  const application = new ApplicationContext(platformContext, {} as never);
  const space = new SpaceCtxImplementation();
  const flags = { getValues: () => ({}) };
  const api = new NimbrelAPI(application, {} as never, {} as never, new InputEmitter(), space, flags);
  const track = (from: string, to: string, transform: Transform) => {
    for (const listener of listeners) listener(from, to, transform);
  };
  return { api, track };
}

const BOX = { shape: 'BOX', transform: new Matrix4().setPosition(1, 2, 3).elements };

test.each([
  ['a box', JSON.stringify(BOX), true, 1],
  ['an automatic box', JSON.stringify({ ...BOX, shape: 'AUTO' }), true, null],
  ['a box with cropping disabled', JSON.stringify(BOX), false, null],
  ['invalid JSON', '{"shape"', true, null],
  ['an invalid matrix', '{"shape":"BOX","transform":[1,2]}', true, null],
  ['null', null, true, null],
])('a crop that is %s', (_, crop, enabled, x) => {
  const space = new SpaceCtxImplementation({ crop, remixParentCrop: crop }, null, enabled);
  expect(space.hasCropTransform()).toBe(x !== null);
  expect(space.getCropTransform(new Transform()).position.x).toBe(x ?? 0);
  expect(space.hasRemixParentCropTransform()).toBe(enabled && !!crop?.includes('[1,0'));
});

test('crop changes are emitted unless cropping is off', () => {
  const events: unknown[] = [];
  for (const enabled of [true, false]) {
    const space = new SpaceCtxImplementation({}, null, enabled);
    space.onCropUpdate(({ position }) => events.push(position.x));
    space.onCropVisibilityChanged((isVisible) => events.push(isVisible));
    space.updateCrop(Transform.fromPosition(new Vector3(5, 0, 0)));
    space.setCropVisible(true);
    space.setCropVisible(true);
    expect([space.hasCropTransform(), space.isCropVisible()]).toEqual([enabled, enabled]);
  }
  expect(events).toEqual([5, true]);
});

const PLY = `ply
format ascii 1.0
element vertex 3
property float x
property float y
property float z
element face 1
property list uchar int vertex_indices
end_header
0 0 0
1 0 0
0 1 0
3 0 1 2
`;

test('the collision mesh is loaded once, and again only after a failure', async () => {
  const getPhysicsMeshURL = vi.fn(async () => 'mesh.ply');
  const open = () =>
    new SpaceCtxImplementation({}, { getPhysicsMeshURL } as Partial<MapDataServiceInterface> as never);
  const responses: (() => Response)[] = [
    () => {
      throw new TypeError('offline');
    },
    () => new Response(PLY),
    () => new Response(PLY.replace('ascii', 'binary_little_endian')),
  ];
  vi.stubGlobal('fetch', async () => responses.shift()?.() ?? new Response('', { status: 404 }));

  const space = open();
  await expect(space.getCollisionGeometry()).rejects.toThrow('offline');
  const [first, second] = await Promise.all([space.getCollisionGeometry(), space.getCollisionGeometry()]);
  expect(first[0]?.boundsTree).toBeDefined();
  expect(second).toBe(first);
  expect(getPhysicsMeshURL).toHaveBeenCalledTimes(2);
  // An unreadable mesh, and a missing one.
  expect(await open().getCollisionGeometry()).toEqual([]);
  expect(await open().getCollisionGeometry()).toEqual([]);
});

test('the sky texture is requested until it exists', async () => {
  const getSkySphereTextureURL = vi.fn().mockResolvedValueOnce(null).mockResolvedValue('sky.jpg');
  const space = new SpaceCtxImplementation({}, { getSkySphereTextureURL } as never);
  const urls = [
    await space.getDefaultSkyTextureURL(),
    await space.getDefaultSkyTextureURL(),
    await space.getDefaultSkyTextureURL(),
  ];
  expect([urls, getSkySphereTextureURL.mock.calls.length]).toEqual([[null, 'sky.jpg', 'sky.jpg'], 2]);
  await expect(new SpaceCtxImplementation().getDefaultSkyTextureURL()).rejects.toThrow('No map data service');
});

/** Adds the coordinate system that an earlier participant left in the scene, with one child. */
function addCoordinateSystem(scene: Scene, owner: number, name: string) {
  scene._setActorNumber(owner);
  const entity = scene._createLocalCoordinateSystem(name).attach(
    new TransformComponent({
      transform: Transform.fromPosition(new Vector3(owner, 0, 0)),
      coordinateSystem: name,
    }),
  );
  const child = scene.createEntity().attach(new TransformComponent({ parent: entity.id() }));
  return { entity, child };
}

test('coordinate systems of departed participants are removed, and their children keep their pose', () => {
  const scene = new Scene();
  // The actor number of this device has belonged to another one.
  const [departed, connected, named, former] = [1, 2, 3, 4].map((owner) =>
    addCoordinateSystem(scene, owner, `DEVICE ${owner}`),
  );
  scene.createEntity().attach(new TransformComponent({ coordinateSystem: 'DEVICE 3' }));
  scene._setActorNumber(4);
  const { api } = makeApi();
  new SpecialEntityManager().mount(api, scene, null, new Set([2]));

  const systems = [departed, connected, named, former];
  expect(systems.map((system) => system?.entity.tryGetScene() === scene)).toEqual([false, true, true, false]);
  expect([scene.delta()._sharedRemovals, scene._stamps.deleted.size]).toEqual([[], 0]);
  expect(departed?.child.transform().getWorldTransform(new Transform()).position.x).toBe(1);
  const own = scene.getEntityByID(scene.getEntityIDForCoordinateSystem('DEVICE') ?? 0);
  expect(own.get(CoordinateSystemComponent).isSynchronized()).toBe(true);
  expect(scene.getMainCamera().transform().getParentID()).toBe(own.id());
});

test("local entities follow the device until unmount, and a departing participant's are removed", () => {
  const scene = new Scene();
  const simulator = new LocalLayerSimulator(scene);
  const { api, track } = makeApi();
  const manager = new SpecialEntityManager();
  manager.mount(api, scene, simulator);
  const system = scene.getEntityByID(scene.getEntityIDForCoordinateSystem('DEVICE') ?? 0).transform();
  const camera = scene.getMainCamera().transform();
  const pose = (x: number) => Transform.fromPosition(new Vector3(x, 0, 0));
  const moveCamera = (x: number) =>
    api.inputEmitter.emit('VIEWPORT_UPDATED', new Camera(new Matrix4().setPosition(x, 0, 0)));

  track('MAP', 'DEVICE', pose(2));
  track('DEVICE', 'MAP', pose(3));
  moveCamera(5);
  manager.unmount();
  track('MAP', 'DEVICE', pose(7));
  moveCamera(7);
  expect([system, camera].map((item) => item.state().transform.position.x)).toEqual([-2, 5]);

  const own = scene._actorNumber;
  const { entity, child } = addCoordinateSystem(scene, 3, 'DEVICE 3');
  scene._setActorNumber(own);
  for (const actor of [3, own]) simulator.emit('ACTOR_LEFT', actor);
  expect([entity, child, scene.getMainCamera()].map((item) => item.tryGetScene() !== null)).toEqual([
    false,
    true,
    true,
  ]);
});

test("the API's functions can be called unbound", () => {
  const { api } = makeApi();
  const { viewMode, viewUtils, layerSettings } = api;
  viewUtils.setViewMode(ViewModes.AR);
  expect([viewMode(), layerSettings.canEdit, layerSettings.relayNetworkTransportIP]).toEqual([
    'AR',
    false,
    '',
  ]);
});

test('a newly bound view inherits the enabled state of the controls', () => {
  const view = { setCursor: vi.fn(), _controls: { setEnabled: vi.fn(), isEnabled: () => false } };
  const utils = new ViewUtils();
  utils.disableControls();
  utils.setFromViewInterface(view as never);
  utils.enableControls();
  utils.setCursor('grab');
  expect(view._controls.setEnabled.mock.calls).toEqual([[false], [true]]);
  expect(view.setCursor).toHaveBeenCalledWith('grab');
  expect(utils.isControlsEnabled()).toBe(false);
});
