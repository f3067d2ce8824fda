import { Matrix4, Quaternion, Vector3 } from 'three';
import { beforeEach, expect, test } from 'vitest';
import type { Entity } from './Entity';
import { Scene } from './Scene';
import { Transform } from './Transform';
import { TransformComponent } from './TransformComponent';

let scene: Scene;
beforeEach(() => {
  scene = new Scene();
});

const at = (x: number, y: number, z: number) =>
  scene.createEntity().attach(TransformComponent.createFromPosition(x, y, z));
const below = (parent: Entity, x = 0) => {
  const child = at(x, 0, 0);
  parent.transform().addChild(child.transform());
  return child;
};
const worldOf = (entity: Entity) => entity.transform().getWorldTransform(new Transform()).position.toArray();
const changed = () =>
  [...scene.delta().getDirtyComponentsOfType(TransformComponent)].map((c) => c.entity().id());

test('joining a parent keeps the local pose, leaving it keeps the world pose', () => {
  const parent = at(0, 2, 0);
  const child = below(parent, 1);
  expect(worldOf(child)).toEqual([1, 2, 0]);
  child.transform().setParent(null);
  expect([worldOf(child), parent.transform().childCount()]).toEqual([[1, 2, 0], 0]);
  const third = at(5, 0, 0);
  child.transform().setParent(third.transform());
  child.transform().setParent(third.transform());
  expect([worldOf(child), third.transform().childCount()]).toEqual([[6, 2, 0], 1]);
});

test('removing a parent removes its subtree, or keeps the children in place', () => {
  const root = at(0, 2, 0);
  below(below(root, 1), 1);
  root.remove();
  expect(scene._entities.size).toBe(0);

  const parent = at(0, 2, 0);
  const children = [below(parent, 1), below(parent, 2)];
  parent.remove(false);
  expect(children.map(worldOf)).toEqual([
    [1, 2, 0],
    [2, 2, 0],
  ]);
  expect(children.map((child) => child.transform().getParentID())).toEqual([null, null]);
});

test('children are visited last to first, and may be removed meanwhile', () => {
  const parent = at(0, 0, 0);
  const ids = [below(parent), below(parent), below(parent)].map((child) => child.id());
  const seen: number[] = [];
  parent.transform().forEachChild((child) => {
    seen.push(child.entity().id());
    child.entity().remove();
  });
  expect(seen).toEqual(ids.reverse());
});

test.each<[string, (child: TransformComponent, parent: number) => void]>([
  ['by a peer', (child, parent) => child.applySync({ parent }, 3)],
  ['by its id', (child, parent) => child.setParentID(parent)],
  [
    'in the state itself',
    (child, parent) => {
      child.getMutableState().parent = parent;
      scene.clean();
    },
  ],
])('a child reparented %s survives its former parent', (_, move) => {
  const [before, after] = [at(1, 0, 0), at(0, 1, 0)];
  const child = below(before);
  move(child.transform(), after.id());
  before.remove();
  expect(worldOf(child)).toEqual([0, 1, 0]);
  after.remove();
  expect(scene._entities.size).toBe(0);
});

test('a child links to a parent that is created later', () => {
  const parent = scene.createEntity();
  const child = scene.createEntity().attach(new TransformComponent({ parent: parent.id() }));
  parent.attach(TransformComponent.createFromPosition(3, 0, 0));
  expect([parent.transform().childCount(), worldOf(child)]).toEqual([1, [3, 0, 0]]);
});

test('a parent cycle is refused, and harmless when two devices create one', () => {
  const a = at(1, 0, 0);
  const b = below(a, 1);
  const c = below(b, 1);
  expect(() => a.transform().setParent(c.transform())).toThrow('descendant');
  a.transform().applySync({ parent: b.id() }, 3);
  expect(worldOf(c)).toEqual([3, 0, 0]);
  a.remove();
  expect(scene._entities.size).toBe(0);
});

test('a move marks all descendants, including those added in the same frame', () => {
  const root = at(0, 0, 0);
  const child = below(root);
  const joining = scene.createEntity();
  const waiting = scene.createEntity().attach(new TransformComponent({ parent: joining.id() }));
  scene.clean();
  root.transform().setPosition(new Vector3(1, 0, 0));
  expect(changed()).toEqual([root.id(), child.id()]);
  joining.attach(new TransformComponent({ parent: child.id() }));
  root.transform().setPosition(new Vector3(2, 0, 0));
  expect(changed()).toEqual([root.id(), child.id(), waiting.id()]);
  scene.clean();
  root.transform().setPosition(new Vector3(2, 0, 0));
  expect(changed()).toEqual([]);
});

test('a pose relative to an ancestor, to another entity and to a missing one', () => {
  const root = at(1, 0, 0);
  const child = below(root, 2);
  const grandchild = below(child, 4).transform();
  const xOf = (target: number) =>
    new Vector3().setFromMatrixPosition(grandchild.getRelativeMatrix(target, new Matrix4())).x;
  expect([root.id(), child.id(), at(10, 0, 0).id(), 999].map(xOf)).toEqual([6, 4, -3, 7]);
  expect(grandchild.getTransformInCoordinateSystem(new Transform(), 'SCENE').position.x).toBe(7);
});

test('a detached transform returns its current pose', () => {
  const component = new TransformComponent();
  component.getLocalMatrix(new Matrix4());
  component.setPosition(new Vector3(1, 2, 3));
  expect(component.getLocalMatrix(new Matrix4()).elements.slice(12, 15)).toEqual([1, 2, 3]);
});

test('validate reports the first error', () => {
  const transform = new Transform();
  expect(transform.validate()).toBe(null);
  transform.position.x = Number.NaN;
  expect(transform.validate()).toContain('position has NaN values');
  Object.assign(transform, { scale: undefined });
  expect(transform.validate()).toBe('[Transform] invalid transform, scale is undefined');
});

test.each([
  [1, 0, 1],
  [0, 2, 3],
  [0, 0, 2],
  [2, 0, 0],
  [0, 0, 0],
])('a scale of (%i, %i, %i) survives in the world transform and when leaving the parent', (x, y, z) => {
  const [parent, child] = [new TransformComponent(), TransformComponent.createFromPosition(1, 2, 3)];
  for (const component of [parent, child]) scene.createEntity().attach(component);
  parent.setOrientation(new Quaternion(1, 2, 3, 4).normalize());
  child.setScale(new Vector3(x, y, z));
  child.setParent(parent);
  const world = child.getWorldMatrix(new Matrix4());
  expect(child.getWorldTransform(new Transform()).scale.distanceTo(new Vector3(x, y, z))).toBeCloseTo(0);
  child.setParent(null);
  expect(child.getMatrix(new Matrix4()).elements).toEqual(world.elements.map((each) => expect.closeTo(each)));
});
