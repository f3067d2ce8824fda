import { cycle, times } from '../kit/math';
import { convert } from './encode';

const CHANNELS = [0, 1, 2, 3] as const;
type Pixel = [r: number, g: number, b: number, a: number];

/** A group of pixels with its mean colour and the channel in which it varies most. */
function cluster(pixels: Pixel[]) {
  const sum = (value: (pixel: Pixel) => number) => pixels.reduce((total, pixel) => total + value(pixel), 0);
  const mean = CHANNELS.map((c) => sum((pixel) => pixel[c]) / pixels.length) as Pixel;
  const errors = CHANNELS.map((c) => sum((pixel) => (pixel[c] - mean[c]) ** 2));
  const error = Math.max(...errors);
  return { pixels, mean, error, channel: cycle(CHANNELS, errors.indexOf(error)) };
}

/** Reduces a PNG to 256 colours, a third of the size. ImageMagick's own reduction tints transparent areas. */
export function palettePng(png: Buffer): Buffer {
  const bytes = convert(png, '-depth 8', 'rgba');
  const pixels = times(bytes.length / 4, (i) => [...bytes.subarray(i * 4, i * 4 + 4)] as Pixel);
  const clusters = [cluster(pixels.filter((pixel) => pixel[3] > 0))];
  while (clusters.length < 255 && clusters.some(({ error }) => error > 0)) {
    const {
      pixels: members,
      mean,
      channel,
    } = clusters.sort((a, b) => a.error - b.error).pop() as ReturnType<typeof cluster>;
    for (const isLow of [true, false])
      clusters.push(cluster(members.filter((pixel) => pixel[channel] < mean[channel] === isLow)));
  }
  const palette = clusters.map(({ mean }) => mean.map(Math.round) as Pixel);
  for (const [i, [r, g, b, a]] of pixels.entries()) {
    const distance = (to: Pixel) => (to[0] - r) ** 2 + (to[1] - g) ** 2 + (to[2] - b) ** 2 + (to[3] - a) ** 2;
    bytes.set(
      a ? palette.reduce((best, other) => (distance(other) < distance(best) ? other : best)) : [0, 0, 0, 0],
      i * 4,
    );
  }
  return convert(
    bytes,
    '-quality 90',
    'png',
    `-size ${png.readUInt32BE(16)}x${png.readUInt32BE(20)} -depth 8 rgba:-`,
  );
}
