import { Vector3 } from 'three';
import { expect, test } from 'vitest';
import { TransformTree } from './TransformTree';

const at = (x: number, parent?: number) => ({ transform: { position: { x, y: 0, z: 0 } }, parent });

function worldX(tree: TransformTree, ...ids: number[]): Array<number | undefined> {
  tree.update(() => {});
  return ids.map((id) => {
    const world = tree.world(id);
    return world && new Vector3().setFromMatrixPosition(world).x;
  });
}

test('a child follows its parent, which may be added later, moved and removed', () => {
  const tree = new TransformTree();
  tree.set(3, at(1, 2));
  tree.set(2, at(10, 4_000_000_000));
  expect(worldX(tree, 3, 2)).toEqual([11, 10]);
  tree.set(4_000_000_000, at(100));
  expect(worldX(tree, 3)).toEqual([111]);
  const moved: number[] = [];
  tree.set(2, at(20, 4_000_000_000));
  tree.update((id) => moved.push(id));
  expect(moved.sort()).toEqual([2, 3]);
  tree.remove(2);
  expect(worldX(tree, 3, 2)).toEqual([1, undefined]);
});

test('a parent cycle is broken and does not accumulate across frames', () => {
  const tree = new TransformTree();
  tree.set(1, at(1, 2));
  tree.set(2, at(2, 1));
  const first = worldX(tree, 1, 2);
  tree.set(1, at(1, 2));
  expect(worldX(tree, 1, 2)).toEqual(first);
  tree.set(1, at(1, 1));
  expect(worldX(tree, 1, 2)).toEqual([1, 3]);
});
