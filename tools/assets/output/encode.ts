import { execFileSync } from 'node:child_process';
import { mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/** Pipes an image through ImageMagick. Metadata is stripped, so that the same input gives the same bytes. */
export function convert(input: Buffer, options: string, output = 'png', source = 'png:-'): Buffer {
  const words = `${source} ${options} -strip -define png:exclude-chunks=date,time ${output}:-`
    .trim()
    .split(/\s+/);
  return execFileSync('convert', ['-limit', 'thread', '1', ...words], { input, maxBuffer: 1e8 });
}

/** Encodes a computed image; `pixel` returns sRGB channels from 0 to 255 for x and y from 0 to 1. */
export function raster(
  width: number,
  height: number,
  format: 'png' | 'jpg',
  pixel: (x: number, y: number) => readonly number[],
): Buffer {
  const bytes = new Uint8ClampedArray(width * height * 3);
  for (let i = 0; i < width * height; i++) {
    bytes.set(pixel(((i % width) + 0.5) / width, (Math.floor(i / width) + 0.5) / height), i * 3);
  }
  const source = `-size ${width}x${height} -depth 8 rgb:-`;
  return convert(Buffer.from(bytes), '-sampling-factor 1x1 -quality 95', format, source);
}

export const SAMPLE_RATE = 44_100;

/** Encodes a computed mono sound as MP3; `sample` is called in order with the time in seconds. */
export function mp3(seconds: number, sample: (time: number) => number): Buffer {
  const samples = Float32Array.from({ length: seconds * SAMPLE_RATE }, (_, i) => sample(i / SAMPLE_RATE));
  const peak = samples.reduce((max, value) => Math.max(max, Math.abs(value)), 0);
  const words = `-loglevel error -f f32le -ar ${SAMPLE_RATE} -ac 1 -i - -af volume=${0.7 / peak} -b:a 96k -bitexact -f mp3 -`;
  return execFileSync('ffmpeg', words.split(' '), { input: Buffer.from(samples.buffer) });
}

/** Encodes PNG frames as an MP4 video. */
export function mp4(frames: Buffer[], framesPerSecond: number): Buffer {
  const file = join(mkdtempSync(join(tmpdir(), 'video-')), 'video.mp4');
  const words = `-loglevel error -f image2pipe -framerate ${framesPerSecond} -c:v png -i - -c:v libx264 -preset veryslow
    -tune animation -crf 26 -profile:v high -pix_fmt yuv420p -bitexact -movflags +faststart ${file}`;
  // MP4 is written with seeks, so it cannot be piped.
  execFileSync('ffmpeg', words.split(/\s+/), { input: Buffer.concat(frames) });
  return readFileSync(file);
}
