import { BufferGeometry, Mesh, PlaneGeometry } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { expect, test } from 'vitest';
import { FinalFailure } from '#/loading/keepLoading';
import { loadPlaceMesh } from './loadPlaceMesh';
import { mergePrimitives } from './mergePrimitives';

test('keeps every triangle in world coordinates, and shared vertices once', () => {
  const plane = new PlaneGeometry();
  const sharing = Object.assign(new BufferGeometry(), { attributes: plane.attributes }).setIndex([3, 1, 0]);
  const moved = new Mesh(plane);
  moved.matrixWorld.makeTranslation(5, 0, 0);
  const primitives = [new Mesh(plane), moved, new Mesh(sharing), new Mesh(plane.toNonIndexed())];

  const merged = mergePrimitives(primitives);

  const expected = mergeGeometries(
    primitives.map(({ geometry, matrixWorld }) =>
      (geometry.index ? geometry.toNonIndexed() : geometry).applyMatrix4(matrixWorld),
    ),
    true,
  );
  expect(merged.getAttribute('position').count).toBe(4 + 4 + 6);
  expect(merged.groups).toEqual(expected.groups);
  for (const name of ['position', 'uv']) {
    expect(merged.toNonIndexed().getAttribute(name).array).toEqual(expected.getAttribute(name).array);
  }
});

test('indexes more than 65,536 vertices', () => {
  const plane = new PlaneGeometry(1, 1, 299, 299);
  const last = (geometry: BufferGeometry) => [...(geometry.index?.array.slice(-3) ?? [])];
  expect(last(mergePrimitives([new Mesh(plane)]))).toEqual(last(plane));
  expect(Math.max(...last(plane))).toBe(300 * 300 - 1);
});

test.each(['{}', '{"asset":{"version":"2.0"},"scene":0,"scenes":[{}]}'])(
  'the unreadable place %s would not be downloaded again',
  async (json) => {
    const files = { url: '/', file: new TextEncoder().encode(json).buffer, buffers: [], images: new Map() };
    await expect(loadPlaceMesh('/', undefined, files)).rejects.toBeInstanceOf(FinalFailure);
  },
);
