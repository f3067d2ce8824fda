import { BoxGeometry, Matrix4, Mesh } from 'three';
import { expect, test } from 'vitest';
import { RenderNode, type RenderResources } from './RenderNode';

test('the bounds of a turned and scaled entity are in its own coordinates', () => {
  const node = new RenderNode({} as RenderResources, () => {});
  const mesh = new Mesh(new BoxGeometry(2, 1, 0));
  node.object.add(mesh);
  node.meshes = [mesh];
  node.setWorldMatrix(new Matrix4().makeRotationY(1).scale(mesh.scale.clone().setScalar(0.5)));
  const { min, max } = node.bounds();
  expect([...min, ...max]).toEqual([-1, -0.5, 0, 1, 0.5, 0].map((value) => expect.closeTo(value)));
});
