/*
 * Exercises parenting, dirty marking and matrix computation through a real `Scene`, which is
 * replaced before each test so that entities and dirty state do not carry over. Entities are built
 * by `createAt` and `createChild`, and results are read back mostly as world positions, where
 * unrotated, unscaled parents simply add their offsets. Several tests depend on the order of their
 * steps, since links to parents, cached matrices and dirty flags are updated as changes happen.
 */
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

const createAt = (x: number, y: number, z: number) =>
  scene.createEntity().attach(TransformComponent.createFromPosition(x, y, z));
const createChild = (parent: Entity, x = 0) => {
  const child = createAt(x, 0, 0);
  parent.transform().addChild(child.transform());
  return child;
};
const worldPosition = (entity: Entity) =>
  entity.transform().getWorldTransform(new Transform()).position.toArray();
/**
 * The expectations compare arrays, so they also fix the order in which components became dirty.
 */
const dirtyIDs = () =>
  [...scene.delta().getDirtyComponentsOfType(TransformComponent)].map((c) => c.entity().id());

test('parenting keeps the local pose, unparenting keeps the world pose', () => {
  const parent = createAt(0, 2, 0);
  const child = createChild(parent, 1);
  expect(worldPosition(child)).toEqual([1, 2, 0]);
  // The world pose (1, 2, 0) is written into the local pose before the parent is cleared, so the
  // child stays put.
  child.transform().setParent(null);
  expect([worldPosition(child), parent.transform().childCount()]).toEqual([[1, 2, 0], 0]);
  const third = createAt(5, 0, 0);
  child.transform().setParent(third.transform());
  // Repeating the same parent must change nothing. The local pose stays (1, 2, 0), giving 5 + 1 =
  // 6 for x, and the child is counted once.
  child.transform().setParent(third.transform());
  expect([worldPosition(child), third.transform().childCount()]).toEqual([[6, 2, 0], 1]);
});

test('removing a parent removes its subtree, or keeps the children in place', () => {
  const root = createAt(0, 2, 0);
  createChild(createChild(root, 1), 1);
  root.remove();
  expect(scene._entities.size).toBe(0);

  const parent = createAt(0, 2, 0);
  const children = [createChild(parent, 1), createChild(parent, 2)];
  parent.remove(false);
  expect(children.map(worldPosition)).toEqual([
    [1, 2, 0],
    [2, 2, 0],
  ]);
  expect(children.map((child) => child.transform().getParentID())).toEqual([null, null]);
});

test('children are visited in reverse order and may be removed during iteration', () => {
  const parent = createAt(0, 0, 0);
  const ids = [createChild(parent), createChild(parent), createChild(parent)].map((child) => child.id());
  const seen: number[] = [];
  parent.transform().forEachChild((child) => {
    seen.push(child.entity().id());
    child.entity().remove();
  });
  expect(seen).toEqual(ids.reverse());
});

// These three routes change the parent id without going through `setParent`, so the scene's child
// index has to follow the state by itself.
test.each<[string, (child: TransformComponent, parent: number) => void]>([
  ['by a peer', (child, parent) => child.applySync({ parent }, 3)],
  ['by its id', (child, parent) => child.setParentID(parent)],
  [
    'by mutating its state',
    (child, parent) => {
      child.getMutableState().parent = parent;
      // The id was assigned after `getMutableState` returned, so the index can only catch up
      // later, when the component's dirtiness is cleared.
      scene.clean();
    },
  ],
])('a child reparented %s survives its former parent', (_, move) => {
  const [before, after] = [createAt(1, 0, 0), createAt(0, 1, 0)];
  const child = createChild(before);
  move(child.transform(), after.id());
  // A stale index entry under `before` would take the child along here.
  before.remove();
  expect(worldPosition(child)).toEqual([0, 1, 0]);
  after.remove();
  expect(scene._entities.size).toBe(0);
});

test('a child links to a parent that is created later', () => {
  const parent = scene.createEntity();
  // The parent entity has no transform yet. The child is indexed by the parent's id alone, so the
  // link works once a transform is attached.
  const child = scene.createEntity().attach(new TransformComponent({ parent: parent.id() }));
  parent.attach(TransformComponent.createFromPosition(3, 0, 0));
  expect([parent.transform().childCount(), worldPosition(child)]).toEqual([1, [3, 0, 0]]);
});

test('a parent cycle is rejected, and harmless when two devices create one', () => {
  const a = createAt(1, 0, 0);
  const b = createChild(a, 1);
  const c = createChild(b, 1);
  expect(() => a.transform().setParent(c.transform())).toThrow('descendant');
  // Synced state skips the descendant check in `setParent`, so a and b now name each other as
  // parent.
  a.transform().applySync({ parent: b.id() }, 3);
  // The walk from c adds 1 for c, 1 for b and 1 for a, then meets b again and stops at 3.
  expect(worldPosition(c)).toEqual([3, 0, 0]);
  a.remove();
  expect(scene._entities.size).toBe(0);
});

test('a move marks all descendants dirty, including those added in the same frame', () => {
  const root = createAt(0, 0, 0);
  const child = createChild(root);
  const joining = scene.createEntity();
  const waiting = scene.createEntity().attach(new TransformComponent({ parent: joining.id() }));
  scene.clean();
  root.transform().setPosition(new Vector3(1, 0, 0));
  expect(dirtyIDs()).toEqual([root.id(), child.id()]);
  // Root and child have already marked their subtrees dirty in this frame. Linking the newcomer
  // must reset those flags, or the next move would stop at root and never reach `waiting`.
  joining.attach(new TransformComponent({ parent: child.id() }));
  root.transform().setPosition(new Vector3(2, 0, 0));
  expect(dirtyIDs()).toEqual([root.id(), child.id(), waiting.id()]);
  scene.clean();
  // The position equals the current one, so the setter returns before marking anything.
  root.transform().setPosition(new Vector3(2, 0, 0));
  expect(dirtyIDs()).toEqual([]);
});

test('computes a pose relative to an ancestor, another entity and a missing entity', () => {
  const root = createAt(1, 0, 0);
  const child = createChild(root, 2);
  const grandchild = createChild(child, 4).transform();
  const xOf = (target: number) =>
    new Vector3().setFromMatrixPosition(grandchild.getRelativeMatrix(target, new Matrix4())).x;
  // The grandchild's world x is 1 + 2 + 4 = 7. Relative to root it is 2 + 4 = 6, to child 4, and
  // to the entity at 10 it is 7 - 10 = -3. The unknown id 999 falls back to the world value.
  expect([root.id(), child.id(), createAt(10, 0, 0).id(), 999].map(xOf)).toEqual([6, 4, -3, 7]);
  expect(grandchild.getTransformInCoordinateSystem(new Transform(), 'SCENE').position.x).toBe(7);
});

test('a detached transform returns its current pose', () => {
  const component = new TransformComponent();
  // This first read fills the cached matrix, so the test fails if `setPosition` does not
  // invalidate it.
  component.getLocalMatrix(new Matrix4());
  component.setPosition(new Vector3(1, 2, 3));
  expect(component.getLocalMatrix(new Matrix4()).elements.slice(12, 15)).toEqual([1, 2, 3]);
});

test('validate reports the first error', () => {
  const transform = new Transform();
  expect(transform.validate()).toBe(null);
  transform.position.x = Number.NaN;
  expect(transform.validate()).toContain('position has NaN values');
  // The position is still NaN, yet the missing scale is reported, because presence is checked
  // first.
  Object.assign(transform, { scale: undefined });
  expect(transform.validate()).toBe('[Transform] invalid transform, scale is undefined');
});

// Zero axes leave a matrix without a full rotation, so `decompose` must rebuild one from the
// remaining axes. The rows start that from z, y, z and x in turn; the last has no axis left to
// start from.
test.each([
  [1, 0, 1],
  [0, 2, 3],
  [0, 0, 2],
  [2, 0, 0],
  [0, 0, 0],
])('a scale of (%i, %i, %i) is preserved in the world transform and when unparenting', (x, y, z) => {
  const [parent, child] = [new TransformComponent(), TransformComponent.createFromPosition(1, 2, 3)];
  for (const component of [parent, child]) scene.createEntity().attach(component);
  parent.setOrientation(new Quaternion(1, 2, 3, 4).normalize());
  child.setScale(new Vector3(x, y, z));
  child.setParent(parent);
  const world = child.getWorldMatrix(new Matrix4());
  expect(child.getWorldTransform(new Transform()).scale.distanceTo(new Vector3(x, y, z))).toBeCloseTo(0);
  child.setParent(null);
  // After unparenting, the local matrix must match the former world matrix, within rounding from
  // the decomposition.
  expect(child.getMatrix(new Matrix4()).elements).toEqual(
    world.elements.map((element) => expect.closeTo(element)),
  );
});
