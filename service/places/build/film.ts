/*
 * Drives the film page in a Playwright browser and turns its pictures into buffers or an encoded
 * video. `enter` comes first: it answers the page's requests from disk and loads the place. The
 * other functions take that page, set its canvas size and ask for pictures, which cross over as
 * base64 text. The canvas size and scene belong to the page, so calls on one page must not
 * overlap.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { readFileSync, statSync } from 'node:fs';
import { extname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { Browser, Page } from 'playwright-core';
import type { Point } from './Model';
import type { Shot } from './Scene';

const ROOT = fileURLToPath(new URL('../../../', import.meta.url));
/**
 * No server stands behind this name: the route set up in `enter` answers the requests.
 */
const HOST = 'http://places.invalid';
const TYPES: Record<string, string> = {
  '.js': 'text/javascript',
  '.gltf': 'model/gltf+json',
  '.jpg': 'image/jpeg',
  '.bin': 'application/octet-stream',
};
/**
 * The import map lets the browser resolve the bare `three` imports without a bundler.
 */
const PAGE = `<!doctype html><script type="importmap">{"imports": {
  "three": "/node_modules/three/build/three.module.js",
  "three/addons/": "/node_modules/three/examples/jsm/"}}</script>
<script type="module" src="/service/places/build/film.page.js"></script>`;
const FPS = 24;

declare global {
  interface Window {
    enter(level?: number): Promise<void>;
    size(width: number, height: number, scale?: number): void;
    photo(view: { position: Point; target: Point; lens?: number; plain?: boolean }): string;
    frame(shot: Shot, time: number, quality?: number): string;
  }
}

/** Opens a page that holds the place whose files lie in `folder`. */
export async function enter(browser: Browser, folder: string, level = 0): Promise<Page> {
  const page = await browser.newPage();
  page.on('pageerror', (error) => console.error(error.message));
  page.on('console', (message) => message.type() === 'error' && console.error(message.text()));
  await page.route(`${HOST}/**`, (route) => {
    const path = decodeURIComponent(new URL(route.request().url()).pathname);
    if (path === '/') return route.fulfill({ contentType: 'text/html', body: PAGE });
    // Program modules come from the project root; other paths, such as `/lod-0.gltf`, come from
    // the place's folder.
    const file = /^\/(node_modules|service)\//.test(path) ? join(ROOT, path) : join(folder, path);
    if (!statSync(file, { throwIfNoEntry: false })) return route.fulfill({ status: 404 });
    return route.fulfill({ contentType: TYPES[extname(file)] ?? 'text/plain', body: readFileSync(file) });
  });
  await page.goto(HOST);
  // `enter` exists once the module script and its imports have run.
  await page.waitForFunction(() => 'enter' in window);
  await page.evaluate((which) => window.enter(which), level);
  return page;
}

export async function photo(
  page: Page,
  view: { position: Point; target: Point; lens?: number; plain?: boolean },
  width: number,
  height: number,
): Promise<Buffer> {
  await page.evaluate(([w, h]) => window.size(w as number, h as number, 1), [width, height]);
  return Buffer.from(await page.evaluate((from) => window.photo(from), view), 'base64');
}

/** Single pictures of a camera move, to judge it by. */
export async function stills(page: Page, shot: Shot, count: number): Promise<Buffer[]> {
  await page.evaluate(() => window.size(540, 960, 1));
  const pictures: Buffer[] = [];
  for (let i = 0; i < count; i++) {
    // Four stills of 6.5 seconds fall at 0, 1.625, 3.25 and 4.875; the end is left out.
    const time = ((shot.seconds ?? 6.5) * i) / count;
    pictures.push(
      Buffer.from(await page.evaluate(([s, t]) => window.frame(s, t), [shot, time] as const), 'base64'),
    );
  }
  return pictures;
}

/** The first picture of a camera move, small enough for a list of many. */
export async function poster(page: Page, shot: Shot): Promise<Buffer> {
  await page.evaluate(() => window.size(540, 960, 1));
  return Buffer.from(await page.evaluate((from) => window.frame(from, 0, 0.8), shot), 'base64');
}

/**
 * Films a camera move into `target`.mp4, a fragmented file that players take whole or, through the playlist
 * beside it, as a stream.
 */
export async function shoot(page: Page, shot: Shot, target: string, quality: number): Promise<void> {
  await page.evaluate(() => window.size(540, 960, 1));
  // 6.5 seconds make 156 frames. The same number is the key frame interval below, so the video is
  // one group of pictures.
  const frames = Math.round((shot.seconds ?? 6.5) * FPS);
  // The arguments are split at white space, so `target` must not contain any.
  const encoder = spawn(
    'ffmpeg',
    `-y -loglevel error -f image2pipe -framerate ${FPS} -c:v mjpeg -i - -vf hqdn3d=1:1:4:4 -c:v libx264 -preset veryslow -tune animation -crf ${quality}
     -profile:v high -pix_fmt yuv420p -g ${frames} -keyint_min ${frames} -sc_threshold 0 -color_range tv
     -f hls -hls_time 60 -hls_playlist_type vod -hls_segment_type fmp4 -hls_flags single_file
     -hls_segment_filename ${target}.mp4 ${target}.m3u8`.split(/\s+/),
    { stdio: ['pipe', 'inherit', 'inherit'] },
  );
  for (let i = 0; i < frames; i++) {
    const picture = await page.evaluate(([s, t]) => window.frame(s, t), [shot, i / FPS] as const);
    // `write` returns false once the pipe's buffer is full; waiting for `drain` keeps pictures
    // from piling up in memory.
    if (!encoder.stdin.write(Buffer.from(picture, 'base64'))) await once(encoder.stdin, 'drain');
  }
  // The end of the input tells ffmpeg to finish its files and exit.
  encoder.stdin.end();
  const [code] = await once(encoder, 'exit');
  // A process ended by a signal has the code null, which also counts as a failure.
  if (code !== 0) throw new Error(`The encoder gave up on ${target} with code ${code}.`);
}
