/*
 * Checks the files of the bundled places against each other and against what a visitor needs. The
 * collision mesh is probed with rays, its bounds are compared with the finest mesh, and the three
 * levels are checked for matching buffers, textures and indices. The tests run once per entry of
 * `places`.
 */
import { readFileSync } from 'node:fs';
import { Box3, DoubleSide, Mesh, MeshBasicMaterial, Raycaster, Vector3 } from 'three';
import { PLYLoader } from 'three/addons/loaders/PLYLoader.js';
import { expect, test } from 'vitest';
import { attachmentsOf, places, placesFolder } from './index';

const read = (place: string, file: string) => readFileSync(`${placesFolder}/${place}/${file}`);

function collisionMesh(place: string) {
  const file = read(place, 'collision.ply');
  // A Node buffer can be a window into a larger shared one, so just the file's own bytes are
  // copied out for the parser.
  return new PLYLoader().parse(
    file.buffer.slice(file.byteOffset, file.byteOffset + file.length) as ArrayBuffer,
  );
}

test.each(places)('$name is walkable: it has a floor, and surfaces face the camera', (place) => {
  // Both sides must be hit, or a surface facing the wrong way would be passed through unnoticed.
  const mesh = new Mesh(collisionMesh(place.name), new MeshBasicMaterial({ side: DoubleSide }));
  const raycaster = new Raycaster();
  for (const { x, y, z } of [place.start.position, ...place.frames]) {
    const cast = (...direction: [number, number, number]) => {
      raycaster.set(new Vector3(x, y, z), new Vector3(...direction).normalize());
      return raycaster.intersectObject(mesh)[0];
    };
    // The ray is slightly off the vertical; from 1.6 m up it drifts by less than 3 mm.
    const floor = cast(0.001, -1, 0.001);
    // Without a hit the height counts as 9, which fails the check.
    expect(Math.abs(floor?.point.y ?? 9), `floor under ${x}, ${z}`).toBeLessThan(0.25);
    for (let angle = 0; angle < 6.2; angle += 0.7) {
      const hit = cast(Math.cos(angle), -0.2, Math.sin(angle));
      // A ray may leave through an opening. Where it hits, a negative product means that the
      // surface faces the viewer.
      if (hit)
        expect(hit.face?.normal.dot(raycaster.ray.direction), `${x}, ${z} towards ${angle}`).toBeLessThan(0);
    }
  }
});

test.each(places)('a crop of $name starts at the bounds of the whole place', ({ name }) => {
  const { nodes, accessors } = JSON.parse(read(name, 'lod-0.gltf').toString());
  const [{ translation, scale }] = nodes;
  // Positions are stored as 0 to 65535 across the place: 0 gives `translation` and 65535 gives
  // `translation + scale`. The remainder picks the axis, as three minima are followed by three
  // maxima.
  const toWorld = (value: number, i: number) =>
    expect.closeTo(translation[i % 3] + (value / 65535) * scale[i % 3], 2);
  const { min, max } = new Box3().setFromArray(collisionMesh(name).getAttribute('position').array);
  expect([...min, ...max]).toEqual([...accessors[0].min, ...accessors[0].max].map(toWorld));
});

test.each(places)('the meshes of $name are valid at each level, and coarser ones are smaller', (place) => {
  const sizes = [0, 1, 2].map((level) => {
    const gltf = JSON.parse(read(place.name, `lod-${level}.gltf`).toString());
    const buffer = read(place.name, gltf.buffers[0].uri);
    expect(buffer.length).toBe(gltf.buffers[0].byteLength);
    expect(read(place.name, gltf.images[0].uri).subarray(0, 2)).toEqual(Buffer.from([0xff, 0xd8]));
    const [points, , ...indexAccessors] = gltf.accessors;
    for (const { bufferView, byteOffset = 0, componentType, count } of indexAccessors) {
      const from = gltf.bufferViews[bufferView].byteOffset + byteOffset;
      for (let i = 0; i < count; i++) {
        // 5125 is glTF's code for 32-bit unsigned integers; anything else is read as 16-bit.
        const index =
          componentType === 5125 ? buffer.readUInt32LE(from + i * 4) : buffer.readUInt16LE(from + i * 2);
        if (index >= points.count) expect(index).toBeLessThan(points.count);
      }
    }
    return buffer.length;
  });
  // Equal sizes pass too, as sorting leaves them in place.
  expect(sizes).toEqual(sizes.toSorted((a, b) => b - a));
  expect(Object.keys(attachmentsOf(place))).toEqual(
    expect.arrayContaining([
      'lod-gltf-comp-0',
      'lod-gltf-comp-bin-2',
      'texture-jpg-4096',
      'low-poly-mesh',
      'mesh-texture',
    ]),
  );
});
