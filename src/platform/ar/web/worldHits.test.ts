import { PlaneGeometry, Ray, Vector3 } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { expect, test } from 'vitest';
import { Surfaces } from './Surfaces';
import { worldHits } from './worldHits';

const room = new Surfaces(
  mergeGeometries([
    new PlaneGeometry(4, 4).rotateX(-Math.PI / 2),
    new PlaneGeometry(4, 3).translate(0, 1.5, -2),
    new PlaneGeometry(0.2, 0.2).rotateX(-Math.PI / 2).translate(1, 0.5, 0),
  ]),
);

const cast = (x: number, y: number, z: number) =>
  room.cast(new Ray(new Vector3(1, 1.5, 0), new Vector3(x, y, z).normalize()));

test('casts return planes once detected, and points on any surface', () => {
  const floor = () => cast(-1, -1, 0);
  const types = (flags: number) => worldHits(floor(), flags).map((hit) => hit.type);
  expect(types(33)).toEqual([1]);
  const plane = floor()?.plane;
  while (plane && !plane.isDetected) room.addPoint(plane);
  expect(types(33)).toEqual([32, 1]);
  expect(types(16)).toEqual([16]);
  expect(worldHits(cast(0, -1, 0), 33), 'a surface too small for a plane').toHaveLength(1);
  expect(worldHits(cast(0, 1, 0), 33)).toEqual([]);
});

test.each([
  ['floor', cast(-1, -1, 0), 'horizontal', [0, 1, 0]],
  ['wall', cast(0, 0, -1), 'vertical', [0, 0, 1]],
])('the pose of a hit on a %s is aligned with the surface normal', (_, hit, alignment, normal) => {
  const [result] = worldHits(hit, 2 | 4);
  expect(result?.anchor?.props.alignment).toBe(alignment);
  const pose = (result?.worldTransform ?? []).map((value) => Math.round(value * 1000) / 1000 + 0);
  expect(pose.slice(4, 7)).toEqual(normal);
  expect(pose.slice(12, 15)).toEqual(
    hit?.point.toArray().map((value) => Math.round(value * 1000) / 1000 + 0),
  );
});
