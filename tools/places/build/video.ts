import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { readFileSync, statSync } from 'node:fs';
import { extname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { Browser, Page } from 'playwright-core';
import type { Point } from './Model';
import type { Shot } from './Scene';

const ROOT = fileURLToPath(new URL('../../../', import.meta.url));
const HOST = 'http://places.invalid';
const TYPES: Record<string, string> = {
  '.js': 'text/javascript',
  '.gltf': 'model/gltf+json',
  '.jpg': 'image/jpeg',
  '.bin': 'application/octet-stream',
};
const PAGE = `<!doctype html><script type="importmap">{"imports": {
  "three": "/node_modules/three/build/three.module.js",
  "three/addons/": "/node_modules/three/examples/jsm/"}}</script>
<script type="module" src="/tools/places/build/video.page.js"></script>`;
const FPS = 24;
const SECONDS = 6.5;

declare global {
  interface Window {
    loadPlace(): Promise<void>;
    size(width: number, height: number): void;
    photo(view: View): string;
    frame(shot: Shot, seconds: number, time: number, quality?: number): string;
  }
}

interface View {
  position: Point;
  target: Point;
}

/** Opens a page that renders the place in `folder`. */
export async function openPlace(browser: Browser, folder: string): Promise<Page> {
  const page = await browser.newPage();
  page.on('pageerror', (error) => console.error(error.message));
  page.on('console', (message) => message.type() === 'error' && console.error(message.text()));
  await page.route(`${HOST}/**`, (route) => {
    const path = decodeURIComponent(new URL(route.request().url()).pathname);
    if (path === '/') return route.fulfill({ contentType: 'text/html', body: PAGE });
    const file = /^\/(node_modules|tools)\//.test(path) ? join(ROOT, path) : join(folder, path);
    if (!statSync(file, { throwIfNoEntry: false })) return route.fulfill({ status: 404 });
    return route.fulfill({ contentType: TYPES[extname(file)] ?? 'text/plain', body: readFileSync(file) });
  });
  await page.goto(HOST);
  await page.waitForFunction(() => 'loadPlace' in window);
  await page.evaluate(() => window.loadPlace());
  return page;
}

const decodeImage = (base64: string) => Buffer.from(base64, 'base64');

/** Renders an image from a fixed camera. */
export async function renderPhoto(page: Page, view: View): Promise<Buffer> {
  await page.evaluate(() => window.size(360, 480));
  return decodeImage(await page.evaluate((from) => window.photo(from), view));
}

/** Renders the frame of a camera move at a time in seconds. */
async function renderFrame(page: Page, shot: Shot, time: number, quality?: number): Promise<Buffer> {
  return decodeImage(
    await page.evaluate(([move, seconds, at, jpegQuality]) => window.frame(move, seconds, at, jpegQuality), [
      shot,
      SECONDS,
      time,
      quality,
    ] as const),
  );
}

/** Renders stills of a camera move, for review. */
export async function renderStills(page: Page, shot: Shot, count: number): Promise<Buffer[]> {
  await page.evaluate(() => window.size(540, 960));
  const images: Buffer[] = [];
  for (let i = 0; i < count; i++) images.push(await renderFrame(page, shot, (SECONDS * i) / count));
  return images;
}

/** Renders the first frame of a camera move as a thumbnail. */
export async function renderPoster(page: Page, shot: Shot): Promise<Buffer> {
  await page.evaluate(() => window.size(540, 960));
  return renderFrame(page, shot, 0, 0.8);
}

/**
 * Records a camera move to `target`.mp4, a fragmented MP4 that plays directly or through the HLS playlist beside it.
 */
export async function recordVideo(page: Page, shot: Shot, target: string): Promise<void> {
  await page.evaluate(() => window.size(540, 960));
  const frames = SECONDS * FPS;
  const encoder = spawn(
    'ffmpeg',
    `-y -loglevel error -f image2pipe -framerate ${FPS} -c:v mjpeg -i - -vf hqdn3d=1:1:4:4 -c:v libx264 -preset veryslow -tune animation
     -crf 33 -profile:v high -pix_fmt yuv420p -g ${frames} -keyint_min ${frames} -sc_threshold 0 -color_range tv
     -f hls -hls_time 60 -hls_playlist_type vod -hls_segment_type fmp4 -hls_flags single_file
     -hls_segment_filename ${target}.mp4 ${target}.m3u8`.split(/\s+/),
    { stdio: ['pipe', 'inherit', 'inherit'] },
  );
  for (let i = 0; i < frames; i++) {
    if (!encoder.stdin.write(await renderFrame(page, shot, i / FPS))) await once(encoder.stdin, 'drain');
  }
  encoder.stdin.end();
  const [code] = await once(encoder, 'exit');
  if (code !== 0) throw new Error(`Encoding failed for ${target} with code ${code}.`);
}
