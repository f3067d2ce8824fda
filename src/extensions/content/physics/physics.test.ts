import { expect, test, vi } from 'vitest';
import {
  InputEmitter,
  JsonDeserializer,
  JsonSerializer,
  LifecycleInputs,
  Scene,
  TransformComponent,
} from '#/runtime';
import {
  BodyTypes,
  Box,
  CannonComponent,
  CannonControllerModule,
  type CannonState,
  CannonWorldComponent,
  ContactMaterial,
  KineticComponent,
  Plane,
  Sphere,
  Vec3,
} from '.';
import { materialUtils } from './materialUtils';

function createPhysics() {
  const scene = new Scene();
  const inputs = new InputEmitter();
  const physics = new CannonControllerModule();
  physics.mount(inputs, scene, { gravity: new Vec3() });
  const events: string[] = [];
  physics.emitter.on('CONTACT_BEGIN', (a, b) => events.push(`begin ${a.name()} ${b.name()}`));
  physics.emitter.on('CONTACT_END', (a, b) => events.push(`end ${a.name()} ${b.name()}`));
  return {
    scene,
    /** Adds a sphere of radius 0.5 on the X axis. */
    add(name: string, x: number, speed: number, state: Partial<CannonState> = {}) {
      return scene
        .createEntity({ name })
        .attach(TransformComponent.createFromPosition(x, 0, 0))
        .attach(new KineticComponent({ velocity: new Vec3(speed, 0, 0), angularVelocity: new Vec3() }))
        .attach(new CannonComponent({ mass: 1, type: BodyTypes.Dynamic, shape: new Sphere(0.5), ...state }));
    },
    /** Returns the contact events of these steps. */
    step(count = 1) {
      for (let i = 0; i < count; i++) {
        inputs.emit(LifecycleInputs.FIXED_UPDATE, { deltaTime: 1 / 60 });
        scene.clean();
      }
      return events.splice(0);
    },
  };
}

const TRIGGER = { type: BodyTypes.Kinematic, collisionResponse: 0 };

test('a ball passes through a trigger, and the contact begins and ends once in each order', () => {
  const { add, step } = createPhysics();
  const gate = add('gate', 0, 0, TRIGGER);
  const ball = add('ball', -0.9, 3);
  expect(step()).toEqual(['begin gate ball', 'begin ball gate']);
  // A kinematic body stays where it joined.
  gate.transform().getMutableState().transform.position.y = 100;
  expect(step(30)).toEqual([]);
  expect(step(30)).toEqual(['end gate ball', 'end ball gate']);
  expect(ball.transform().state().transform.position.x).toBeCloseTo(2.13, 1);
  expect(ball.get(KineticComponent).state().velocity.x).toBeCloseTo(3, 1);
});

test('a removed body ends no contact and disturbs no other; attached anew, it starts afresh', () => {
  const { add, step } = createPhysics();
  const first = add('first', -0.8, 0);
  add('gate', 0, 0, TRIGGER);
  add('second', 0.8, 0);
  expect(step()).toHaveLength(4);
  const removed = first.detach(CannonComponent);
  expect(step(2)).toEqual([]);
  expect(removed.body.world).toBeNull();
  first.attach(new CannonComponent({ ...removed.state(), shape: new Sphere(0.5) }));
  expect(step()).toEqual(['begin gate first', 'begin first gate']);
});

test('the engine is not stepped while nothing can move', () => {
  const { add, step } = createPhysics();
  const { body } = add('gate', 0, 0, TRIGGER).get(CannonComponent);
  step(3);
  expect(body.world?.stepnumber).toBe(0);
});

test('a body without its companions fails by name', () => {
  const { add, step } = createPhysics();
  const ball = add('ball', 0, 0);
  ball.detach(KineticComponent);
  expect(step).toThrow("'ball' cannot syncToCannon, CannonComponent is not alongside a KineticComponent");
  const detached = ball.detach(CannonComponent);
  expect(() => detached.syncFromCannon()).toThrow('Cannot syncFromCannon, CannonComponent not attached');
});

const worldWith = (...contactMaterials: ContactMaterial[]) =>
  new CannonWorldComponent({
    materialNames: ['A', 'B', 'A'],
    lastContacts: [],
    gravity: new Vec3(0, -1, 0),
    contactMaterials,
  });

test('materials are registered once, with defaults, and rebuilt only when their number changes', () => {
  const ab = new ContactMaterial('A', 'B', { friction: 0, restitution: null });
  expect(() => worldWith(ab, ab)).toThrow('"A-B" is already registered');
  expect(() => worldWith(new ContactMaterial('A', 'C'))).toThrow('"C" is not registered');

  const component = worldWith(ab, new ContactMaterial('B', 'A'));
  const { worldState } = component;
  expect(worldState.contactMaterials.get('A-B')).toMatchObject({ friction: 0, restitution: 0.3 });
  const register = vi.spyOn(materialUtils, 'registerMaterial');
  component.setState({ gravity: new Vec3(0, -5, 0) });
  expect(register).not.toHaveBeenCalled();
  expect([component.state().gravity.y, worldState.world.gravity.y]).toEqual([-5, -1]);
  component.setState({ materialNames: ['C'], contactMaterials: [] });
  expect([[...worldState.materials.keys()], worldState.world.contactmaterials]).toEqual([['C'], []]);
});

function serialize(value: object): string {
  const serializer = new JsonSerializer();
  serializer.serializeAny('value', value);
  return serializer.encode();
}

const body = (state: Pick<CannonState, 'shape'> & Partial<CannonState>) =>
  new CannonComponent({ mass: 1, type: BodyTypes.Kinematic, ...state });

test.each([
  [body({ shape: new Plane() }), { mass: 1, type: 4, shape: { $: 'CannonPlane', v: {} } }],
  [
    body({ shape: new Box(new Vec3(1, 2, 3)), materialName: 'A', collisionFilterMask: 2 }),
    {
      mass: 1,
      type: 4,
      shape: { $: 'CannonBox', v: { x: 1, y: 2, z: 3 } },
      materialName: 'A',
      collisionFilterMask: 2,
    },
  ],
  [
    body({ shape: new Sphere(2), collisionResponse: 0 }),
    { mass: 1, type: 4, shape: { $: 'CannonSphere', v: { r: 2 } }, collisionResponse: 0 },
  ],
  [
    new KineticComponent({ velocity: new Vec3(1, 2, 3), angularVelocity: new Vec3(4, 5, 6) }),
    { vx: 1, vy: 2, vz: 3, avx: 4, avy: 5, avz: 6 },
  ],
  [
    worldWith(new ContactMaterial('A', 'B', { friction: 0 })),
    {
      materialNames: ['A', 'B', 'A'],
      lastContacts: [],
      gravity: { $: 'CannonVec3', v: { x: 0, y: -1, z: 0 } },
      contactMaterials: [{ m1: 'A', m2: 'B', friction: 0 }],
    },
  ],
])('stored form %# is stable and reads back', (component, stored) => {
  const json = serialize(component);
  expect(JSON.parse(json).data.value).toEqual({ $: component.className, v: stored });
  const deserializer = new JsonDeserializer();
  deserializer.decode(json);
  expect(serialize(deserializer.deserializeAny('value') as object)).toBe(json);
});
