import { execFileSync } from 'node:child_process';
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { PlaceInfo, Vec3, View } from '../../service/places/types';
import { launchBrowser } from '../browser';
import { bakeTexture, pack, toneMap } from './build/atlas';
import { emblem, emblemNames } from './build/emblems';
import { bakeLighting } from './build/light';
import { Model } from './build/Model';
import { collisionPly, toGltf } from './build/meshes';
import { pointCloud } from './build/points';
import type { Scene } from './build/Scene';
import { skyColour } from './build/Sky';
import { openPlace, recordVideo, renderPhoto, renderPoster, renderStills } from './build/video';
import { scenes } from './scenes/index';

/**
 * Builds the sample places: `npx tsx tools/places/make.ts [PLACE…|people] [--draft FOLDER] [--videos|--no-videos]`.
 * `--draft` writes a low-quality build to another folder, with stills of every trailer. Needs ffmpeg.
 */
const args = process.argv.slice(2);
const flag = (name: string) => args.includes(name);
const draft = flag('--draft') ? (args[args.indexOf('--draft') + 1] as string) : null;
const targets = args.filter((word, i) => !word.startsWith('--') && args[i - 1] !== '--draft');
const OUTPUT_FOLDER = fileURLToPath(new URL('../../service/places/files/', import.meta.url));

const SIZES = draft ? [2048] : [4096, 2048];
const SKY = [1536, 768] as const;

const toVec3 = ([x, y, z]: readonly [number, number, number]): Vec3 => ({ x, y, z });
const view = (from: {
  position: readonly [number, number, number];
  target: readonly [number, number, number];
}): View => ({
  position: toVec3(from.position),
  target: toVec3(from.target),
});

/** Writes raw pixels as JPEG, scaled down to `width`. */
function jpeg(
  pixels: Buffer,
  size: readonly [number, number],
  width: number,
  file: string,
  quality: number,
): void {
  execFileSync(
    'ffmpeg',
    `-y -loglevel error -f rawvideo -pix_fmt rgb24 -s ${size[0]}x${size[1]} -i - -vf gblur=sigma=0.5,scale=${width}:-1:flags=area
     -pix_fmt yuvj420p -q:v ${quality} -huffman optimal -frames:v 1 -update 1 ${file}`.split(/\s+/),
    { input: pixels, stdio: ['pipe', 'inherit', 'inherit'], maxBuffer: 1e9 },
  );
}

function renderSky(scene: Scene): Buffer {
  const [width, height] = SKY;
  const image = Buffer.alloc(width * height * 3);
  for (let row = 0, at = 0; row < height; row++) {
    const elevation = Math.PI * (0.5 - (row + 0.5) / height);
    for (let column = 0; column < width; column++) {
      const azimuth = (column / width) * Math.PI * 2;
      const light = skyColour(
        scene.lighting.sky,
        -Math.cos(azimuth) * Math.cos(elevation),
        Math.sin(elevation),
        Math.sin(azimuth) * Math.cos(elevation),
      );
      for (const value of light) image[at++] = Math.round(255 * toneMap(value, scene.exposure));
    }
  }
  return image;
}

function build(scene: Scene, folder: string): void {
  const started = Date.now();
  const log = (message: string) =>
    console.log(`${scene.name}: ${message} (${((Date.now() - started) / 1000).toFixed(1)} s)`);
  const model = new Model();
  scene.build(model);
  const size = SIZES[0] as number;
  const charts = pack(model.patches, size);
  const first = charts.findIndex(
    (_, i) => (model.patches[i]?.width ?? 0) > 1 && !model.patches[i]?.options.density,
  );
  log(
    `${model.patches.length} patches, ${Math.round((charts[first]?.width ?? 0) / (model.patches[first]?.width ?? 1))} pixels per metre`,
  );
  const light = bakeLighting(model, scene.lighting, draft ? 0.3 : 0.55);
  log('lighting baked');
  const image = bakeTexture(model, charts, light, scene.lighting.sky, scene.exposure, size);
  log('texture baked');
  for (const width of SIZES)
    jpeg(image, [size, size], width, join(folder, `texture-${width}.jpg`), width > 2048 ? 15 : 11);
  jpeg(renderSky(scene), SKY, SKY[0], join(folder, 'sky.jpg'), 5);
  for (const level of draft ? [0] : [0, 1, 2]) {
    const names = { buffer: `lod-${level}.bin`, texture: `texture-${level ? SIZES.at(-1) : size}.jpg` };
    const mesh = toGltf(model, charts, level, size, names);
    writeFileSync(join(folder, `lod-${level}.gltf`), mesh.json);
    writeFileSync(join(folder, names.buffer), mesh.buffer);
    log(`level ${level}: ${Math.round(mesh.buffer.length / 1024)} KB`);
  }
  writeFileSync(join(folder, 'collision.ply'), collisionPly(model, charts));
  writeFileSync(join(folder, 'points.ply'), pointCloud(folder));
}

async function renderMedia(scene: Scene, folder: string): Promise<void> {
  const browser = await launchBrowser();
  try {
    const page = await openPlace(browser, folder);
    if (draft) {
      const shots = Object.values(scene.trailers);
      let count = 0;
      for (const shot of shots) {
        for (const image of await renderStills(page, shot, 5)) {
          writeFileSync(join(folder, `still-${count++}.jpg`), image);
        }
      }
      const sheet = `-vf scale=300:-1,tile=5x${shots.length} -frames:v 1 -update 1`;
      execFileSync(
        'ffmpeg',
        `-y -loglevel error -i ${join(folder, 'still-%d.jpg')} ${sheet} ${join(folder, 'stills.png')}`.split(
          ' ',
        ),
      );
      return;
    }
    for (const [i, anchor] of scene.anchors.entries()) {
      writeFileSync(join(folder, `anchor-${i}.jpg`), await renderPhoto(page, anchor));
    }
    if (flag('--no-videos')) return;
    const trailers = join(OUTPUT_FOLDER, 'trailers');
    mkdirSync(trailers, { recursive: true });
    for (const [id, shot] of Object.entries(scene.trailers)) {
      await recordVideo(page, shot, join(trailers, id));
      writeFileSync(join(trailers, `${id}.jpg`), await renderPoster(page, shot));
      console.log(`${id}: recorded`);
    }
  } finally {
    await browser.close();
  }
}

async function renderAvatars(): Promise<void> {
  const folder = join(OUTPUT_FOLDER, 'people');
  mkdirSync(folder, { recursive: true });
  const browser = await launchBrowser();
  const page = await browser.newPage();
  for (const name of emblemNames) writeFileSync(join(folder, `${name}.jpg`), await emblem(page, name));
  await browser.close();
}

if (!targets.length || targets.includes('people')) await renderAvatars();
for (const scene of scenes) {
  if (targets.length && !targets.includes(scene.name)) continue;
  const folder = join(draft ?? OUTPUT_FOLDER, scene.name);
  mkdirSync(folder, { recursive: true });
  if (!flag('--videos')) build(scene, folder);
  const info: PlaceInfo = {
    name: scene.name,
    title: scene.title,
    mapID: scene.mapID,
    start: view(scene.start),
    frames: scene.walk.map(toVec3),
    anchors: scene.anchors.map((anchor, i) => ({
      id: `${scene.name}-${i + 1}`,
      file: `anchor-${i}.jpg`,
      view: view(anchor),
    })),
    trailers: Object.keys(scene.trailers),
  };
  writeFileSync(join(folder, 'place.json'), `${JSON.stringify(info, null, 2)}\n`);
  await renderMedia(scene, folder);
}
