/*
 * Tests the render components together with the scene, serializer, camera, ray and audio code they
 * depend on. A shared list with one instance per class drives the general checks on serialization
 * and default state, so a class added to the list is covered by both. The remaining tests build
 * their own objects and pin down behavior that is easy to break, such as slot reuse, event order
 * and cache invalidation.
 */
import { Matrix4, PerspectiveCamera, Ray, Vector2, Vector3 } from 'three';
import { expect, test, vi } from 'vitest';
import { InputEmitter } from '../input/InputEmitter';
import type { Component } from '../scene/Component';
import { Scene } from '../scene/Scene';
import { JsonDeserializer } from '../scene/serializer/JsonDeserializer';
import { JsonSerializer } from '../scene/serializer/JsonSerializer';
import { Transform } from '../scene/Transform';
import { PersistenceType } from '../scene/types';
import { raycastPlane, raycastRay, setRayFromCamera } from '../utils/rays';
import { AnimationMixerComponent } from './AnimationMixerComponent';
import { AudioComponent, PositionalAudioComponent } from './AudioComponent';
import { AudioManager } from './AudioManager';
import { Camera } from './Camera';
import { CameraComponent } from './CameraComponent';
import { getOrCreateTagComponentClass } from './getOrCreateTagComponentClass';
import { InstancedGeometryComponent } from './InstancedGeometryComponent';
import { MaterialComponent } from './MaterialComponent';
import { ParticleSystemComponent } from './ParticleSystemComponent';
import { ProceduralModelComponent } from './ProceduralModelComponent';
import * as family from './renderComponents';
import { SynchronizerRegistry } from './SynchronizerRegistry';
import { VisibleComponent } from './VisibleComponent';

/**
 * The directional and point lights declare no default state, so they need one spelled out.
 */
const white = { color: 0xffffff, intensity: 1 };

/** One instance of each class, created as layers create them. */
const COMPONENTS: Component[] = [
  family.PlaneGeometryComponent.create(2),
  family.BoxGeometryComponent.createCube(2),
  family.SphereGeometryComponent.create(0.5),
  family.RingGeometryComponent.create(),
  family.TorusGeometryComponent.create(),
  family.CylinderGeometryComponent.create(1, 2, 8, 1, true),
  family.ConeGeometryComponent.create(),
  new family.TextGeometryComponent({ text: 'Hello', font: 'Helvetica', extrusionDepth: 1 }),
  new family.ArrowGeometryComponent({ length: 1, radius: 0.1 }),
  family.CustomGeometryComponent.create([{ x: 1, y: 2, z: 3 }], [0], undefined, [{ x: 0.5, y: 1 }]),
  new family.GLTFModelComponent({ uri: 'tree.gltf' }),
  new family.PLYModelComponent({ uri: 'points.ply' }),
  family.PLYMeshModelComponent.create('mesh.ply'),
  new family.GIFComponent({ uri: 'cat.gif' }),
  new family.AmbientLightComponent(),
  new family.DirectionalLightComponent(white),
  new family.PointLightComponent(white),
  family.RenderStateComponent.create(3),
  new family.AtmosphericComponent(),
  new family.OutlineComponent(),
  MaterialComponent.createFromMap('wall.png'),
  new VisibleComponent({ visible: false }),
  new ParticleSystemComponent(),
  new AnimationMixerComponent(),
  new InstancedGeometryComponent(),
  ProceduralModelComponent.createCone(),
  new CameraComponent(),
  new AudioComponent({ uri: 'bird.mp3', autoPlay: true, loop: true }),
  new PositionalAudioComponent(),
  new (getOrCreateTagComponentClass('Tree'))(),
];

/**
 * Sends an object through its encoded form, using a separate serializer and deserializer so that
 * nothing else can carry over. The key only has to be the same on both sides.
 */
function roundTrip<T extends object>(object: T): T {
  const serializer = new JsonSerializer();
  serializer.serializeAny('_', object);
  const deserializer = new JsonDeserializer();
  deserializer.decode(serializer.encode());
  expect(deserializer.errors).toEqual([]);
  return deserializer.deserializeAny('_') as T;
}

test('a scene with one component of every class round-trips', () => {
  const scene = new Scene();
  const entity = scene.createEntity({ name: 'all', persistence: PersistenceType.Scene });
  for (const component of COMPONENTS) entity.attach(component);
  const restored = roundTrip(scene).getEntityByID(entity.id());
  // Checks the order as well as the names: components must come back in the order they were
  // attached.
  expect(Object.keys(restored.components())).toEqual(COMPONENTS.map(({ className }) => className));
  for (const component of COMPONENTS) {
    const copy = restored.getComponentByName(component.className);
    // Equal names are not enough; the registry must map each name back to the very same class,
    // including the tag class made on demand.
    expect(copy.constructor).toBe(component.constructor);
    expect(copy._state).toEqual(component._state);
  }
});

test('components never share their state', () => {
  for (const component of COMPONENTS) {
    const ctor = component.constructor as new () => Component;
    // Constructs each class twice without arguments, so that a default object created once and
    // reused would show up as the same reference.
    const [a, b] = [ctor, ctor].map((type) => new type()._state as Record<string, unknown>);
    if (!a || !b) continue; // The class has no default state.
    expect(a, component.className).not.toBe(b);
    // Looks one level down too, since a shallow copy of a default would still share nested objects
    // such as a vector.
    for (const field in a) {
      if (typeof a[field] === 'object') expect(a[field], field).not.toBe(b[field]);
    }
  }
});

test('factories fill in defaults for omitted arguments', () => {
  expect(family.SphereGeometryComponent.create(0.5).state()).toEqual({
    radius: 0.5,
    widthSegments: 6,
    heightSegments: 8,
  });
  expect(family.BoxGeometryComponent.createCube(2).state()).toMatchObject({ depth: 2, depthSegments: 1 });
  // Unlike the shape factories, this one leaves omitted fields out of the state instead of storing
  // their defaults.
  expect(Object.keys(MaterialComponent.create(7).state())).toEqual(['type', 'baseColor']);
  expect(MaterialComponent.createFromMap('a').state().repeat).toEqual(new Vector2(1, 1));
});

test('a serialized procedural model keeps only the parameters of its type', () => {
  const box = ProceduralModelComponent.createBox(2);
  // `color` is not in the box schema, so it must be gone after the round trip, leaving the six box
  // parameters.
  Object.assign(box.getMutableState().parameters ?? {}, { color: 7 });
  const { type, parameters } = roundTrip(box).state();
  expect([type, Object.keys(parameters ?? {}).length, parameters?.width]).toEqual(['BOX', 6, 2]);
  // The factory default is 8 but the schema default is 1, so the 8 has to be stored explicitly;
  // filling it in from the schema would give 1.
  expect(roundTrip(ProceduralModelComponent.createSphere()).state().parameters).toMatchObject({
    heightSegments: 8,
  });
  // `INVALID` has no schema, so not even the type is kept in the restored state.
  expect(roundTrip(new ProceduralModelComponent()).state()).toEqual({});
});

test('the slot that was freed last is used first', () => {
  const geometry = new InstancedGeometryComponent();
  const add = (size: number) =>
    geometry.addInstance({ transform: Transform.fromUniformScale(size), uniforms: { size } });
  expect([add(1), add(2), add(3)]).toEqual([0, 1, 2]);
  // Freeing 1 and then 0 leaves the stack as [1, 0].
  geometry.removeInstance(1);
  geometry.removeInstance(0);
  // Copies the geometry while two slots are free, so the order of the free stack is compared as
  // well.
  const restored = roundTrip(geometry);
  expect(restored.state()).toEqual(geometry.state());
  // The adds pop slot 0, then slot 1, and with the stack empty the third one appends at index 3.
  // Size 5 therefore ends up in slot 1.
  expect([add(4), add(5), add(6)]).toEqual([0, 1, 3]);
  expect(geometry.getMutableInstance(1).uniforms).toEqual({ size: 5 });
});

test('visibility', () => {
  const visible = new VisibleComponent({ visible: false });
  visible.setVisible(true, 2);
  // A mask of 0 must leave the 2 from the previous call in place.
  visible.setVisible(true, 0);
  expect(visible.state()).toEqual({ visible: true, mask: 2 });
  visible.toggle();
  expect(visible.state().visible).toBe(false);
});

test('an animation starts at scene time and keeps its entry when stopped', () => {
  const scene = new Scene();
  const mixer = new AnimationMixerComponent();
  scene.createEntity().attach(mixer);
  scene._time = 10;
  // The delay is relative to the current time: 1.5 - 10 = -8.5, and 10 - 8.5 gives the start time
  // 1.5. `Idle` has no delay and starts at 10.
  mixer.play('Rotate', { delayTime: 1.5 - mixer.time() });
  mixer.play('Idle');
  mixer.stop('Idle');
  expect(mixer.state()).toEqual({
    actions: { Rotate: true, Idle: false },
    startTimes: { Rotate: 1.5, Idle: 10 },
  });
});

/**
 * The three.js constructor already computes the projection matrix, so it can be read without an
 * update call.
 */
function cameraAt(z: number): Camera {
  const projection = new PerspectiveCamera(60, 2, 0.1, 100).projectionMatrix;
  return new Camera(new Matrix4().makeTranslation(0, 0, z), projection);
}

test('screen rays and their intersections', () => {
  const camera = cameraAt(5);
  // Without a ray to fill, a new one is returned; without a screen point, it passes through the
  // center of the view, along -Z here.
  const ray = setRayFromCamera(null, camera);
  expect(ray.direction.distanceTo(new Vector3(0, 0, -1))).toBeLessThan(1e-6);
  const point = new Vector3(1, 0.5, -3);
  const onScreen = camera.project(point.clone());
  // The return value is ignored on purpose: the check below passes only if the given ray is
  // changed in place.
  setRayFromCamera(ray, camera, onScreen);
  expect(ray.distanceToPoint(point)).toBeLessThan(1e-6);
  // Recovering the point needs its depth, so the projected vector must keep z besides x and y.
  expect(camera.unproject(onScreen).distanceTo(point)).toBeLessThan(1e-6);

  const down = new Ray(new Vector3(0, 2, 0), new Vector3(0, -1, 0));
  const up = new Vector3(0, 1, 0);
  const floor = new Vector3(3, 1, 0);
  // `floor` is just a point on the plane y = 1, so its x of 3 does not affect where the ray hits.
  expect(raycastPlane(down, floor, up, new Vector3())).toEqual(new Vector3(0, 1, 0));
  const kept = new Vector3(7, 7, 7);
  // First the plane y = 3 lies behind a ray that starts at y = 2 and points down, then the plane x
  // = 3 runs parallel to it. Neither is hit, so the target must keep its old value.
  raycastPlane(down, new Vector3(0, 3, 0), up, kept);
  raycastPlane(down, floor, new Vector3(1, 0, 0), kept);
  expect(kept).toEqual(new Vector3(7, 7, 7));

  const across = new Ray(new Vector3(-4, 5, 0), new Vector3(1, 0, 0));
  // The crossing at y = 5 lies behind the start of `down`, so the rays are treated as endless
  // lines here.
  expect(raycastRay(down, across, new Vector3())).toEqual(new Vector3(0, 5, 0));
  // Parallel rays have no single crossing, and the result is the origin of the first ray.
  expect(raycastRay(down, new Ray(floor, up), new Vector3())).toEqual(new Vector3(0, 2, 0));
  expect(roundTrip(across)).toEqual(across);
});

test('the listener follows the camera', () => {
  const emitter = new InputEmitter();
  const listener = { setPosition: vi.fn(), setOrientation: vi.fn() };
  new AudioManager(emitter);
  // Sent before there is an audio context, so this position must not reach the listener later.
  emitter.emit('VIEWPORT_UPDATED', cameraAt(1));
  AudioManager.setAudioContext({ listener });
  const rotated = new Matrix4().makeRotationY(Math.PI).setPosition(0, 0, 5);
  emitter.emit('VIEWPORT_UPDATED', new Camera(rotated));
  // The context is static, so it is cleared to keep the mock listener out of other tests.
  AudioManager.setAudioContext(null);
  expect(listener.setPosition.mock.calls).toEqual([[0, 0, 5]]);
  // Half a turn around Y takes the forward direction from -Z to +Z, followed by the unchanged up
  // vector. Rounding can yield -0, which `toEqual` tells apart from 0 but `closeTo` accepts.
  expect(listener.setOrientation.mock.calls[0]?.map(Math.round)).toEqual(
    [0, 0, 1, 0, 1, 0].map((n) => expect.closeTo(n)),
  );
});

test('synchronizers are notified of component changes', async () => {
  const calls: string[] = [];
  const track = (event: string) => async (sound: AudioComponent) => {
    calls.push(`${event} ${sound.state().uri}`);
  };
  const synchronizer = {
    onNew: track('new'),
    onDirty: track('dirty'),
    onDeleted: track('deleted'),
    onTimeTick: async (time: number) => {
      calls.push(`time ${time}`);
    },
  };
  const registry = new SynchronizerRegistry();
  registry.register(AudioComponent, synchronizer);
  expect(() => registry.register(AudioComponent, synchronizer)).toThrow(
    'Synchronizer for type already registered',
  );
  // Nothing is registered for this class, which counts as a mismatch too.
  expect(() => registry.unregister(PositionalAudioComponent, synchronizer)).toThrow('mismatch');

  const scene = new Scene();
  const sounds = ['a', 'b'].map((uri) => new AudioComponent({ uri, autoPlay: false, loop: false }));
  const entities = sounds.map((sound) => scene.createEntity().attach(sound));
  await registry.update(scene);
  // Ends the first delta, so that the second update reports only what happens from here on.
  scene.clean();
  sounds[0]?.play();
  entities[1]?.remove();
  scene._time = 2;
  await registry.update(scene);
  // For each update, component events come before the time tick.
  expect(calls).toEqual(['new a', 'new b', 'time 0', 'dirty a', 'deleted b', 'time 2']);
});

test('the cached JSON of instances follows every kind of change', () => {
  const geometry = new InstancedGeometryComponent();
  const add = (size: number) => geometry.addInstance({ transform: new Transform(), uniforms: { size } });
  // The JSON is read after every step, so the cache is filled before the next change and a missed
  // invalidation would show as stale text. The third step frees slot 0 and the fourth reuses it;
  // the last one shrinks both arrays below the size of the cache.
  for (const change of [
    () => [add(1), add(2)],
    () => geometry.getMutableInstance(1).transform.position.setX(5),
    () => geometry.removeInstance(0),
    () => add(3),
    () => geometry.getMutableState().uniforms.reverse(),
    () => geometry.setState({ transforms: [], uniforms: [] }),
  ]) {
    change();
    // Comparing strings also fixes the key order, which `stateJson` writes by hand.
    expect(geometry.stateJson()).toBe(JSON.stringify(geometry.state()));
  }
});
