import { execFileSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { createRandom } from './noise';

const COUNT = 10_000;
const SIDE = 1024;

/** Returns a coloured point cloud (binary PLY), sampled uniformly over the built mesh in `folder`. */
export function pointCloud(folder: string): Buffer {
  const gltf = JSON.parse(readFileSync(join(folder, 'lod-0.gltf'), 'utf8'));
  const buffer = readFileSync(join(folder, 'lod-0.bin'));
  const image = execFileSync(
    'ffmpeg',
    `-loglevel error -i ${join(folder, gltf.images[0].uri)} -vf scale=${SIDE}:${SIDE} -f rawvideo -pix_fmt rgb24 -`.split(
      ' ',
    ),
    { maxBuffer: SIDE * SIDE * 4 },
  );
  const [{ translation: low, scale }] = gltf.nodes;
  const [positionOffset, uvOffset, indexOffset] = gltf.bufferViews.map(
    (view: { byteOffset: number }) => view.byteOffset,
  );
  const is32Bit = gltf.accessors[2].componentType === 5125;
  const total = gltf.bufferViews[2].byteLength / (is32Bit ? 4 : 2);
  const vertexAt = (i: number): number =>
    is32Bit ? buffer.readUInt32LE(indexOffset + i * 4) : buffer.readUInt16LE(indexOffset + i * 2);
  const coordinate = (point: number, axis: number): number =>
    low[axis] + (scale[axis] * buffer.readUInt16LE(positionOffset + point * 8 + axis * 2)) / 65535;

  // Cumulative areas, for picking a triangle with a probability proportional to its area.
  const sums = new Float64Array(total / 3);
  let sum = 0;
  for (let i = 0; i < sums.length; i++) {
    const [a, b, c] = [vertexAt(i * 3), vertexAt(i * 3 + 1), vertexAt(i * 3 + 2)];
    const edge = (from: number, to: number) =>
      [0, 1, 2].map((axis) => coordinate(to, axis) - coordinate(from, axis));
    const [[x, y, z], [u, v, w]] = [edge(a, b), edge(a, c)] as [number[], number[]] as [
      [number, number, number],
      [number, number, number],
    ];
    // Skip the distant backdrop, so that the cloud covers only the place itself.
    const near = Math.hypot(coordinate(a, 0), coordinate(a, 2)) < 14;
    if (near) sum += Math.hypot(y * w - z * v, z * u - x * w, x * v - y * u);
    sums[i] = sum;
  }
  const header = `ply\nformat binary_little_endian 1.0\nelement vertex ${COUNT}
property float x\nproperty float y\nproperty float z
property uchar red\nproperty uchar green\nproperty uchar blue\nend_header\n`;
  const body = Buffer.alloc(COUNT * 15);
  const random = createRandom(7);
  for (let i = 0; i < COUNT; i++) {
    const threshold = random.next() * sum;
    let [from, to] = [0, sums.length - 1];
    while (from < to) {
      const middle = (from + to) >> 1;
      if ((sums[middle] as number) < threshold) from = middle + 1;
      else to = middle;
    }
    let [s, t] = [random.next(), random.next()];
    if (s + t > 1) [s, t] = [1 - s, 1 - t];
    const points = [vertexAt(from * 3), vertexAt(from * 3 + 1), vertexAt(from * 3 + 2)];
    const weights = [1 - s - t, s, t];
    const interpolate = (read: (point: number) => number) =>
      points.reduce((value, point, k) => value + read(point) * (weights[k] as number), 0);
    for (let axis = 0; axis < 3; axis++)
      body.writeFloatLE(
        interpolate((point) => coordinate(point, axis)),
        i * 15 + axis * 4,
      );
    const pixel = (axis: number) =>
      Math.min(
        SIDE - 1,
        Math.floor(
          (interpolate((point) => buffer.readUInt16LE(uvOffset + point * 4 + axis * 2)) / 65535) * SIDE,
        ),
      );
    image.copy(body, i * 15 + 12, (pixel(1) * SIDE + pixel(0)) * 3, (pixel(1) * SIDE + pixel(0)) * 3 + 3);
  }
  return Buffer.concat([Buffer.from(header), body]);
}
