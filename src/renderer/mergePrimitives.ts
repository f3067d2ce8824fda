import { BufferAttribute, BufferGeometry, type Mesh, Vector3 } from 'three';

const haveSameVertices = (a: Mesh, b: Mesh) =>
  a.geometry.attributes.position === b.geometry.attributes.position &&
  a.geometry.attributes.uv === b.geometry.attributes.uv &&
  a.matrixWorld.equals(b.matrixWorld);

const vertexCount = ({ geometry }: Mesh) => geometry.getAttribute('position').count;
const indexCount = (mesh: Mesh) => mesh.geometry.index?.count ?? vertexCount(mesh);
const sum = (values: number[]) => values.reduce((total, value) => total + value, 0);

/**
 * Merges textured glTF primitives into one geometry in world coordinates, with a group for each. Files hold quantized
 * integers that their node scales to metres. Vertices that primitives share are converted only once.
 */
export function mergePrimitives(primitives: readonly Mesh[]): BufferGeometry {
  const sourceOf = (mesh: Mesh) => primitives.find((other) => haveSameVertices(mesh, other)) ?? mesh;
  const sources = [...new Set(primitives.map(sourceOf))];
  const total = sum(sources.map(vertexCount));
  const positions = new Float32Array(total * 3);
  const uvs = new Float32Array(total * 2);
  const firstVertices = new Map<Mesh, number>();
  const point = new Vector3();
  let vertex = 0;
  for (const source of sources) {
    firstVertices.set(source, vertex);
    const position = source.geometry.getAttribute('position');
    const uv = source.geometry.getAttribute('uv');
    for (let i = 0; i < position.count; i++, vertex++) {
      point
        .fromBufferAttribute(position, i)
        .applyMatrix4(source.matrixWorld)
        .toArray(positions, vertex * 3);
      uvs[vertex * 2] = uv.getX(i);
      uvs[vertex * 2 + 1] = uv.getY(i);
    }
  }

  const merged = new BufferGeometry();
  const indices = new (total < 0xffff ? Uint16Array : Uint32Array)(sum(primitives.map(indexCount)));
  let start = 0;
  for (const [group, primitive] of primitives.entries()) {
    const firstVertex = firstVertices.get(sourceOf(primitive)) ?? 0;
    const own = primitive.geometry.index?.array;
    const count = indexCount(primitive);
    for (let i = 0; i < count; i++) indices[start + i] = firstVertex + (own?.[i] ?? i);
    merged.addGroup(start, count, group);
    start += count;
  }
  return merged
    .setAttribute('position', new BufferAttribute(positions, 3))
    .setAttribute('uv', new BufferAttribute(uvs, 2))
    .setIndex(new BufferAttribute(indices, 1));
}
