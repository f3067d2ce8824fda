import { Vector3 } from 'three';
import type { Chart } from './atlas';
import type { Model, Piece } from './Model';

interface Mesh {
  positions: number[];
  /** Texture coordinates, 0..65535. */
  places: number[];
  triangles: number[];
  /** The indices of leaves, which are double-sided. */
  leaves: number[];
}

/** A row of vertices whose texture is compressed by this factor is treated as a single tip. */
const SQUEEZED = 20;

function meshOf(pieces: Piece[], charts: Chart[], level: number, size: number): Mesh {
  const mesh: Mesh = { positions: [], places: [], triangles: [], leaves: [] };
  const spot = new Vector3();
  const before = new Vector3();
  pieces.forEach((piece, index) => {
    if ((piece.look.until ?? 2) < level) return;
    const chart = charts[index] as Chart;
    const net = piece.net(level);
    const first = mesh.positions.length / 3;
    // Weld the vertices of a tip: sliver triangles between them would show specks of the texture's mean colour.
    const merged: number[] = [];
    for (let i = 0; i < net.points.length; i += 2) {
      const [u, v] = [net.points[i] as number, net.points[i + 1] as number];
      piece.at(u, v, spot);
      const along = v === net.points[i - 1] ? (u - (net.points[i - 2] as number)) * piece.width : 0;
      const tip = spot.distanceTo(before) * SQUEEZED < along;
      before.copy(spot);
      const point = tip ? (merged.at(-1) as number) : first + i / 2;
      merged.push(point);
      if (tip) spot.fromArray(mesh.positions, point * 3);
      mesh.positions.push(spot.x, spot.y, spot.z);
      mesh.places.push(
        Math.round(((chart.x + u * chart.width) / size) * 65535),
        Math.round(((chart.y + v * chart.height) / size) * 65535),
      );
    }
    const list = piece.leaf ? mesh.leaves : mesh.triangles;
    for (let i = 0; i < net.triangles.length; i += 3) {
      const corners = net.triangles.slice(i, i + 3);
      if (new Set(corners.map((corner) => merged[corner])).size < 3) continue;
      for (const corner of corners) list.push(first + corner);
    }
  });
  return mesh;
}

/** Returns the model as glTF JSON and its buffer: one mesh, one texture, with baked lighting. */
export function gltf(
  { pieces }: Model,
  charts: Chart[],
  level: number,
  size: number,
  names: { buffer: string; texture: string },
): { text: string; buffer: Buffer } {
  const { positions, places, triangles, leaves } = meshOf(pieces, charts, level, size);
  const corners = [...triangles, ...leaves];
  const points = positions.length / 3;
  const low = [Infinity, Infinity, Infinity];
  const high = [-Infinity, -Infinity, -Infinity];
  positions.forEach((value, i) => {
    low[i % 3] = Math.min(low[i % 3] as number, value);
    high[i % 3] = Math.max(high[i % 3] as number, value);
  });
  const span = Math.max(...high.map((value, axis) => value - (low[axis] as number)));
  const wide = points > 65535;
  const indexBytes = corners.length * (wide ? 4 : 2);
  const buffer = Buffer.alloc(Math.ceil((points * 12 + indexBytes) / 4) * 4);
  const [least, most] = [
    [65535, 65535, 65535],
    [0, 0, 0],
  ];
  for (let i = 0; i < points; i++) {
    for (let axis = 0; axis < 3; axis++) {
      const value = Math.round(
        (((positions[i * 3 + axis] as number) - (low[axis] as number)) / span) * 65535,
      );
      buffer.writeUInt16LE(value, i * 8 + axis * 2);
      least[axis] = Math.min(least[axis] as number, value);
      most[axis] = Math.max(most[axis] as number, value);
    }
    buffer.writeUInt16LE(places[i * 2] as number, points * 8 + i * 4);
    buffer.writeUInt16LE(places[i * 2 + 1] as number, points * 8 + i * 4 + 2);
  }
  corners.forEach((corner, i) => {
    if (wide) buffer.writeUInt32LE(corner, points * 12 + i * 4);
    else buffer.writeUInt16LE(corner, points * 12 + i * 2);
  });
  const document = {
    asset: { version: '2.0', generator: 'Plenoro places' },
    extensionsUsed: ['KHR_materials_unlit', 'KHR_mesh_quantization'],
    extensionsRequired: ['KHR_mesh_quantization'],
    scene: 0,
    scenes: [{ nodes: [0] }],
    nodes: [{ name: 'place', mesh: 0, translation: low, scale: [span, span, span] }],
    meshes: [
      {
        primitives: [triangles, leaves].flatMap((list, i) =>
          list.length ? [{ attributes: { POSITION: 0, TEXCOORD_0: 1 }, indices: 2 + i, material: i }] : [],
        ),
      },
    ],
    materials: ['place', 'leaves'].map((name, i) => ({
      name,
      pbrMetallicRoughness: { baseColorTexture: { index: 0 }, metallicFactor: 0, roughnessFactor: 1 },
      doubleSided: i === 1,
      extensions: { KHR_materials_unlit: {} },
    })),
    textures: [{ source: 0, sampler: 0 }],
    samplers: [{ magFilter: 9729, minFilter: 9987, wrapS: 33071, wrapT: 33071 }],
    images: [{ uri: names.texture }],
    accessors: [
      {
        bufferView: 0,
        componentType: 5123,
        normalized: true,
        count: points,
        type: 'VEC3',
        min: least,
        max: most,
      },
      { bufferView: 1, componentType: 5123, normalized: true, count: points, type: 'VEC2' },
      ...[triangles, leaves].flatMap((list, i) =>
        list.length
          ? [
              {
                bufferView: 2,
                byteOffset: i * triangles.length * (wide ? 4 : 2),
                componentType: wide ? 5125 : 5123,
                count: list.length,
                type: 'SCALAR',
              },
            ]
          : [],
      ),
    ],
    bufferViews: [
      { buffer: 0, byteOffset: 0, byteLength: points * 8, byteStride: 8, target: 34962 },
      { buffer: 0, byteOffset: points * 8, byteLength: points * 4, byteStride: 4, target: 34962 },
      { buffer: 0, byteOffset: points * 12, byteLength: indexBytes, target: 34963 },
    ],
    buffers: [{ uri: names.buffer, byteLength: buffer.length }],
  };
  return { text: JSON.stringify(document), buffer };
}

/** Returns the collision mesh as a binary PLY whose triangles face the room. */
export function collisionPly({ pieces }: Model, charts: Chart[]): Buffer {
  const solid = (piece: Piece) =>
    !piece.leaf && !piece.look.soft && Math.max(piece.width, piece.height) > 0.15;
  const kept = pieces.map((piece, index) => ({ piece, index })).filter(({ piece }) => solid(piece));
  const { positions, triangles } = meshOf(
    kept.map(({ piece }) => piece),
    kept.map(({ index }) => charts[index] as Chart),
    2,
    1,
  );
  const head = [
    'ply',
    'format binary_little_endian 1.0',
    `element vertex ${positions.length / 3}`,
    ...['x', 'y', 'z'].map((axis) => `property float ${axis}`),
    `element face ${triangles.length / 3}`,
    'property list uchar uint vertex_indices',
    'end_header\n',
  ].join('\n');
  const body = Buffer.alloc(positions.length * 4 + (triangles.length / 3) * 13);
  let at = 0;
  for (const value of positions) at = body.writeFloatLE(value, at);
  for (let i = 0; i < triangles.length; i += 3) {
    at = body.writeUInt8(3, at);
    for (let corner = 0; corner < 3; corner++) at = body.writeUInt32LE(triangles[i + corner] as number, at);
  }
  return Buffer.concat([Buffer.from(head), body]);
}
