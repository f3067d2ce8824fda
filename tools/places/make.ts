import { execFileSync } from 'node:child_process';
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';
import type { PlaceInfo, Spot, View } from '../../service/places/types';
import { launchBrowser } from '../browser';
import { pack, paint, toneMap } from './build/atlas';
import { emblem, emblemNames } from './build/emblems';
import { illuminate } from './build/light';
import { Model } from './build/Model';
import { collisionPly, gltf } from './build/meshes';
import { pointCloud } from './build/points';
import type { Scene } from './build/Scene';
import { skyPicture } from './build/Sky';
import { enter, photo, poster, shoot, stills } from './build/video';
import { scenes } from './scenes/index';

/**
 * Builds the sample places: `npx tsx tools/places/make.ts [PLACE…|people] [--draft FOLDER] [--videos|--no-videos]`.
 * `--draft` writes a low-quality build to another folder, with stills of every trailer. Needs ffmpeg.
 */
const words = process.argv.slice(2);
const flag = (name: string) => words.includes(name);
const draft = flag('--draft') ? (words[words.indexOf('--draft') + 1] as string) : null;
const wanted = words.filter((word, i) => !word.startsWith('--') && words[i - 1] !== '--draft');
const HOME = fileURLToPath(new URL('../../service/places/files/', import.meta.url));

const SIZES = draft ? [2048] : [4096, 2048];
const SKY = [1536, 768] as const;

const spot = ([x, y, z]: readonly [number, number, number]): Spot => ({ x, y, z });
const view = (from: {
  position: readonly [number, number, number];
  target: readonly [number, number, number];
}): View => ({
  position: spot(from.position),
  target: spot(from.target),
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

function paintSky(scene: Scene): Buffer {
  const [width, height] = SKY;
  const image = Buffer.alloc(width * height * 3);
  for (let row = 0, at = 0; row < height; row++) {
    const up = Math.PI * (0.5 - (row + 0.5) / height);
    for (let column = 0; column < width; column++) {
      const round = (column / width) * Math.PI * 2;
      const light = skyPicture(
        scene.lighting.sky,
        -Math.cos(round) * Math.cos(up),
        Math.sin(up),
        Math.sin(round) * Math.cos(up),
      );
      for (const value of light) image[at++] = Math.round(255 * toneMap(value, scene.exposure));
    }
  }
  return image;
}

function build(scene: Scene, folder: string): void {
  const started = Date.now();
  const tell = (what: string) =>
    console.log(`${scene.name}: ${what} (${((Date.now() - started) / 1000).toFixed(1)} s)`);
  const model = new Model();
  scene.build(model);
  const size = SIZES[0] as number;
  const charts = pack(model.pieces, size);
  const first = charts.findIndex(
    (_, i) => (model.pieces[i]?.width ?? 0) > 1 && !model.pieces[i]?.look.density,
  );
  tell(
    `${model.pieces.length} pieces, ${Math.round((charts[first]?.width ?? 0) / (model.pieces[first]?.width ?? 1))} pixels a metre`,
  );
  const light = illuminate(model, scene.lighting, draft ? 0.3 : 0.55);
  tell('lit');
  const image = paint(model, charts, light, scene.lighting.sky, scene.exposure, size);
  tell('painted');
  for (const width of SIZES)
    jpeg(image, [size, size], width, join(folder, `texture-${width}.jpg`), width > 2048 ? 15 : 11);
  jpeg(paintSky(scene), SKY, SKY[0], join(folder, 'sky.jpg'), 5);
  for (const level of draft ? [0] : [0, 1, 2]) {
    const names = { buffer: `lod-${level}.bin`, texture: `texture-${level ? SIZES.at(-1) : size}.jpg` };
    const mesh = gltf(model, charts, level, size, names);
    writeFileSync(join(folder, `lod-${level}.gltf`), mesh.text);
    writeFileSync(join(folder, names.buffer), mesh.buffer);
    tell(`level ${level}: ${Math.round(mesh.buffer.length / 1024)} KB`);
  }
  writeFileSync(join(folder, 'collision.ply'), collisionPly(model, charts));
  writeFileSync(join(folder, 'points.ply'), pointCloud(folder));
}

async function show(scene: Scene, folder: string): Promise<void> {
  const browser = await launchBrowser();
  try {
    const page = await enter(browser, folder);
    if (draft) {
      const shots = Object.values(scene.trailers);
      let count = 0;
      for (const shot of shots) {
        for (const picture of await stills(page, shot, 5)) {
          writeFileSync(join(folder, `still-${count++}.jpg`), picture);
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
      writeFileSync(join(folder, `anchor-${i}.jpg`), await photo(page, anchor));
    }
    if (flag('--no-videos')) return;
    const trailers = join(HOME, 'trailers');
    mkdirSync(trailers, { recursive: true });
    for (const [id, shot] of Object.entries(scene.trailers)) {
      await shoot(page, shot, join(trailers, id));
      writeFileSync(join(trailers, `${id}.jpg`), await poster(page, shot));
      console.log(`${id}: recorded`);
    }
  } finally {
    await browser.close();
  }
}

async function drawPeople(): Promise<void> {
  const folder = join(HOME, 'people');
  mkdirSync(folder, { recursive: true });
  const browser = await launchBrowser();
  const page = await browser.newPage();
  for (const name of emblemNames) writeFileSync(join(folder, `${name}.jpg`), await emblem(page, name));
  await browser.close();
}

if (!wanted.length || wanted.includes('people')) await drawPeople();
for (const scene of scenes) {
  if (wanted.length && !wanted.includes(scene.name)) continue;
  const folder = join(draft ?? HOME, scene.name);
  mkdirSync(folder, { recursive: true });
  if (!flag('--videos')) build(scene, folder);
  const info: PlaceInfo = {
    name: scene.name,
    title: scene.title,
    mapID: scene.mapID,
    start: view(scene.start),
    frames: scene.walk.map(spot),
    anchors: scene.anchors.map((anchor, i) => ({
      id: `${scene.name}-${i + 1}`,
      file: `anchor-${i}.jpg`,
      view: view(anchor),
    })),
    trailers: Object.keys(scene.trailers),
  };
  writeFileSync(join(folder, 'place.json'), `${JSON.stringify(info, null, 2)}\n`);
  await show(scene, folder);
}
