import { readFileSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import type { HeadlessRenderer } from './HeadlessRenderer';

const CELL = 256;
const COLUMNS = 6;
const ROW = CELL + 110;

function readModel(file: string) {
  const text = readFileSync(file, 'utf8');
  const { uri } = JSON.parse(text).buffers[0] as { uri: string };
  const [, embedded] = uri.split('base64,');
  return {
    text,
    buffer: embedded ? Buffer.from(embedded, 'base64') : readFileSync(join(dirname(file), uri)),
  };
}

/**
 * Shows images and models side by side, each also at the size of the smallest button. Below a model are its side and
 * its back, later in its clip.
 */
export async function contactSheet(renderer: HeadlessRenderer, files: string[]): Promise<Buffer> {
  const thumbnails = files.filter((file) => file.endsWith('@1x.png'));
  const shown = files.filter((file) => /\.(png|jpg|gltf)$/.test(file) && !thumbnails.includes(file));
  const image = (data: Buffer, x: number, y: number, size: number) =>
    `<image x="${x}" y="${y}" width="${size}" height="${size}" href="data:image/png;base64,${data.toString('base64')}"/>`;
  const cells: string[] = [];
  for (const [i, file] of shown.entries()) {
    const model = file.endsWith('.gltf') ? readModel(file) : undefined;
    const thumbnail = thumbnails.find((other) => dirname(other) === dirname(file));
    const main = model && !thumbnail ? await renderer.model(model, CELL) : readFileSync(thumbnail ?? file);
    const others = model
      ? image(await renderer.model(model, 100, { azimuth: 75, time: 0.35 }), 50, CELL, 100) +
        image(await renderer.model(model, 100, { azimuth: 200, elevation: 30, time: 0.7 }), 150, CELL, 100)
      : '';
    cells.push(`<g transform="translate(${(i % COLUMNS) * CELL} ${Math.floor(i / COLUMNS) * ROW})">
      <rect y="${CELL + 30}" width="48" height="40" rx="12"/>${image(main, 0, 0, CELL)}${image(main, 4, CELL + 30, 40)}${others}
      <text x="4" y="${ROW - 2}" font-family="medium" font-size="13" fill="#fff">${basename(file)}</text></g>`);
  }
  const height = Math.ceil(shown.length / COLUMNS) * ROW;
  return renderer.svg(
    COLUMNS * CELL,
    height,
    `<rect width="100%" height="100%" fill="#30333f"/>${cells.join('')}`,
  );
}
