/** Converts the positions of a binary PLY point cloud (x, y, z first) to OFF. */
export function plyToOff(ply: Buffer): string {
  const header = ply.subarray(0, 2000).toString('latin1');
  const start = header.indexOf('end_header\n') + 'end_header\n'.length;
  const count = Number(/element vertex (\d+)/.exec(header)?.[1]);
  const size = (ply.length - start) / count;
  const lines = ['OFF', `${count} 0 0`];
  for (let byteOffset = start; byteOffset + 12 <= ply.length; byteOffset += size) {
    lines.push([0, 4, 8].map((offset) => ply.readFloatLE(byteOffset + offset).toFixed(3)).join(' '));
  }
  return lines.join('\n');
}
