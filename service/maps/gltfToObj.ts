/** The subset of glTF that the sample places use. */
export interface Gltf {
  images: Array<{ uri: string }>;
  buffers: Array<{ uri: string }>;
  bufferViews: Array<{ byteOffset?: number; byteStride?: number }>;
  accessors: Array<{
    bufferView: number;
    byteOffset?: number;
    componentType: number;
    normalized?: boolean;
    count: number;
    type: string;
  }>;
  meshes: Array<{
    primitives: Array<{ attributes: { POSITION: number; TEXCOORD_0: number }; indices: number }>;
  }>;
  nodes: Array<{ mesh?: number; translation?: number[]; scale?: number[] }>;
}

const SIZES: Record<string, number> = { SCALAR: 1, VEC2: 2, VEC3: 3 };
const READERS: Record<number, { bytes: number; max: number; read(buffer: Buffer, offset: number): number }> =
  {
    5121: { bytes: 1, max: 255, read: (buffer, offset) => buffer.readUInt8(offset) },
    5123: { bytes: 2, max: 65535, read: (buffer, offset) => buffer.readUInt16LE(offset) },
    5125: { bytes: 4, max: 1, read: (buffer, offset) => buffer.readUInt32LE(offset) },
    5126: { bytes: 4, max: 1, read: (buffer, offset) => buffer.readFloatLE(offset) },
  };

function readAccessor(gltf: Gltf, buffer: Buffer, index: number): number[][] {
  const accessor = gltf.accessors[index];
  const view = accessor && gltf.bufferViews[accessor.bufferView];
  const reader = accessor && READERS[accessor.componentType];
  const size = SIZES[accessor?.type ?? ''];
  if (!accessor || !view || !reader || !size) throw new Error(`The mesh has no readable accessor ${index}.`);
  const stride = view.byteStride ?? size * reader.bytes;
  const start = (view.byteOffset ?? 0) + (accessor.byteOffset ?? 0);
  const unit = accessor.normalized ? 1 / reader.max : 1;
  return Array.from({ length: accessor.count }, (_, row) =>
    Array.from(
      { length: size },
      (_, offset) => reader.read(buffer, start + row * stride + offset * reader.bytes) * unit,
    ),
  );
}

/** Converts the meshes of a glTF document to OBJ. */
export function gltfToObj(gltf: Gltf, buffer: Buffer): string {
  const lines = ['usemtl place'];
  const firstOf = new Map<number, number>();
  let next = 1;
  for (const { mesh = -1, translation = [], scale = [] } of gltf.nodes) {
    for (const { attributes, indices } of gltf.meshes[mesh]?.primitives ?? []) {
      let first = firstOf.get(attributes.POSITION);
      if (first === undefined) {
        first = next;
        firstOf.set(attributes.POSITION, first);
        const points = readAccessor(gltf, buffer, attributes.POSITION);
        next += points.length;
        for (const point of points) {
          const moved = point.map((value, axis) => value * (scale[axis] ?? 1) + (translation[axis] ?? 0));
          lines.push(`v ${moved.map((value) => value.toFixed(4)).join(' ')}`);
        }
        // The texture origin is top left in glTF and bottom left in OBJ.
        for (const [u = 0, v = 0] of readAccessor(gltf, buffer, attributes.TEXCOORD_0)) {
          lines.push(`vt ${u.toFixed(5)} ${(1 - v).toFixed(5)}`);
        }
      }
      const vertexIndices = readAccessor(gltf, buffer, indices).map(([index = 0]) => index + first);
      for (let offset = 0; offset < vertexIndices.length; offset += 3) {
        lines.push(
          `f ${[0, 1, 2].map((i) => `${vertexIndices[offset + i]}/${vertexIndices[offset + i]}`).join(' ')}`,
        );
      }
    }
  }
  return lines.join('\n');
}
