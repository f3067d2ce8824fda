/** Converts the positions of a binary PLY point cloud (x, y, z first) to OFF. */
export function pointsOff(ply: Buffer): string {
  const head = ply.subarray(0, 2000).toString('latin1');
  const start = head.indexOf('end_header\n') + 'end_header\n'.length;
  const count = Number(/element vertex (\d+)/.exec(head)?.[1]);
  const size = (ply.length - start) / count;
  const lines = ['OFF', `${count} 0 0`];
  for (let at = start; at + 12 <= ply.length; at += size) {
    lines.push([0, 4, 8].map((offset) => ply.readFloatLE(at + offset).toFixed(3)).join(' '));
  }
  return lines.join('\n');
}
