import { expect, test } from 'vitest';
import {
  BoxGeometryComponent,
  CoordinateSystemComponent,
  type Entity,
  InstancedGeometryComponent,
  MaterialComponent,
  PersistenceType,
  Quaternion,
  type Scene,
  Transform,
  TransformComponent,
  Vector3,
} from '#/runtime';
import { MockSimulator } from '../../mocks/MockSimulator';
import { registerStudioActionHandlers } from './registerStudioActionHandlers';
import type { StudioAction, StudioPayloads } from './StudioActions';
import { StudioComponentLookup } from './StudioComponentRegistry';

const POINT = new Vector3(1, 2, 3);
const ROTATION = new Quaternion(0, 1, 0, 0);

function setUp() {
  const simulator = new MockSimulator();
  registerStudioActionHandlers(simulator, []);
  const scene = simulator.getScene();
  const strokes = new InstancedGeometryComponent();
  strokes.addInstance({ transform: new Transform(), uniforms: {} });
  strokes.addInstance({ transform: new Transform(), uniforms: {} });
  strokes.removeInstance(1);
  const entity = scene
    .createEntity()
    .attach(new TransformComponent())
    .attach(new MaterialComponent())
    .attach(strokes);
  scene
    .createEntity()
    .attach(new CoordinateSystemComponent({ name: 'desk' }))
    .attach(new TransformComponent());
  scene.clean();
  const emit = <Action extends StudioAction>(action: Action, payload: StudioPayloads[Action]) =>
    simulator.emit<string>(action, payload);
  return { scene, entity, id: entity.id(), emit };
}

const instance = (entity: Entity) => entity.get(InstancedGeometryComponent).state();

test('each action updates its target', () => {
  const { scene, entity, id, emit } = setUp();
  const transform = entity.transform();
  const { transform: pose } = transform.state();

  emit('SET_ENTITY_POSITION', { id, position: POINT });
  emit('SET_ENTITY_SCALE', { id, scale: POINT });
  emit('SET_ENTITY_QUATERNION', { id, quaternion: ROTATION });
  expect(pose.equals({ position: POINT, scale: POINT, quaternion: ROTATION })).toBe(true);

  emit('SET_ENTITY_PARENT', { id, parent: 'desk' });
  expect(transform.getParentID()).toBe(scene.getEntityIDForCoordinateSystem('desk'));
  emit('SET_ENTITY_TRANSFORM', { id, anchor: 'SCENE' });
  expect(transform.getParentID()).toBeNull();
  expect(pose.position.equals(POINT)).toBe(true);
  emit('SET_ENTITY_TRANSFORM', { id, transform: new Transform() });
  expect(pose.equals(new Transform())).toBe(true);

  emit('SET_INSTANCE_POSITION', { eid: id, iid: 0, position: POINT });
  emit('SET_INSTANCE_SCALE', { eid: id, iid: 0, scale: POINT });
  emit('SET_INSTANCE_QUATERNION', { eid: id, iid: 0, quaternion: ROTATION });
  emit('SET_INSTANCE_UNIFORM', { eid: id, iid: 0, uniKey: 'thickness', newValue: 2 });
  expect(
    instance(entity).transforms[0]?.equals({ position: POINT, scale: POINT, quaternion: ROTATION }),
  ).toBe(true);
  expect(instance(entity).uniforms[0]).toEqual({ thickness: 2 });
  emit('DELETE_INSTANCE', { eid: id, iid: 0 });
  emit('CREATE_INSTANCE', { eid: id });
  expect(instance(entity).unusedIDs).toEqual([1]);

  scene.clean();
  emit('SET_STATEFUL_COMPONENT', { id, componentClassName: 'MaterialComponent', state: { baseColor: 5 } });
  expect(entity.get(MaterialComponent).state()).toMatchObject({ baseColor: 5, roughness: 0.5 });
  expect(entity.get(MaterialComponent).isDirty()).toBe(true);
  emit('ATTACH_ENTITY_COMPONENT', { id, componentClassName: 'BoxGeometryComponent' });
  expect(entity.get(BoxGeometryComponent).state().width).toBe(1);
  emit('DETACH_ENTITY_COMPONENT', { id, componentClassName: 'BoxGeometryComponent' });
  expect(entity.has(BoxGeometryComponent)).toBe(false);

  const persistence = PersistenceType.Scene;
  emit('CREATE_ENTITY', { entityName: 'lamp', persistence, allocatedEntityID: 77 });
  expect(scene.getEntityByID(77).name()).toBe('lamp');
  scene.getEntityByID(77).attach(new TransformComponent({ parent: id }));
  emit('DELETE_ENTITY', { id });
  expect([scene.tryGetEntityByID(id), scene.getEntityByID(77).transform().getParent()]).toEqual([null, null]);
});

const UNKNOWN_ID = 999;
const createPayload = (allocatedEntityID: number) => ({
  entityName: 'duplicate',
  persistence: PersistenceType.Scene,
  allocatedEntityID,
});

test.each<[string, (id: number) => { [A in StudioAction]?: StudioPayloads[A] }]>([
  ['an id in use', (id) => ({ CREATE_ENTITY: createPayload(id) })],
  ['a pinned id', () => ({ CREATE_ENTITY: createPayload(2 ** 31 + 5) })],
  ['an unknown entity', () => ({ DELETE_ENTITY: { id: UNKNOWN_ID } })],
  [
    'the transform of an unknown entity',
    () => ({ SET_ENTITY_POSITION: { id: UNKNOWN_ID, position: POINT } }),
  ],
  ['an unknown instance', (eid) => ({ SET_INSTANCE_POSITION: { eid, iid: 7, position: POINT } })],
  ['a removed instance', (eid) => ({ DELETE_INSTANCE: { eid, iid: 1 } })],
  [
    'a class that is already attached',
    (id) => ({ ATTACH_ENTITY_COMPONENT: { id, componentClassName: 'MaterialComponent' } }),
  ],
  [
    'an Object.prototype property name',
    (id) => ({ ATTACH_ENTITY_COMPONENT: { id, componentClassName: 'constructor' } }),
  ],
])('no effect on %s', (_, request) => {
  const { scene, entity, id, emit } = setUp();
  const before = entityCount(scene);
  for (const [action, payload] of Object.entries(request(id))) emit(action as StudioAction, payload as never);
  expect([entityCount(scene), scene.hasAnyDirtiness()]).toEqual([before, false]);
  expect(entity.name()).toBe('');
});

function entityCount(scene: Scene): number {
  let count = 0;
  scene.forEachEntity(() => {
    count++;
  });
  return count;
}

test("a caller's class overrides the shared one of the same name", () => {
  class Box extends BoxGeometryComponent {}
  const extra = [{ ctor: Box, builderUi: 'editor' }];
  const { getComponent, getUIComponent } = StudioComponentLookup;
  expect(getComponent(extra, 'BoxGeometryComponent')).toBe(Box);
  expect(getUIComponent(extra, 'BoxGeometryComponent')).toBe('editor');
  expect(getComponent([], 'BoxGeometryComponent')).toBe(BoxGeometryComponent);
});
