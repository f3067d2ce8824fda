import { readdirSync, readFileSync } from 'node:fs';
import { Box3 } from 'three';
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import { expect, test, vi } from 'vitest';
import { settings } from '#/core/config/settings';
import { AtmosphericsCatalog } from '#/editor/atmospherics/AtmosphericsCatalog';
import {
  ExperimentalCatalogs,
  GLTFCatalogs,
  LegacyCatalogs,
} from '#/extensions/content/gltf_placer/GLTFCatalogs';
import { startTestService } from '../../service/testing/testService';

const entries = [GLTFCatalogs, ExperimentalCatalogs, LegacyCatalogs].flatMap((group) =>
  Object.values(group).flat(),
);
const filesIn = (folder: string) =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' }).map(
    (file) => `${folder}/${file.replaceAll('\\', '/')}`,
  );

// three.js reports download progress with this browser class.
vi.stubGlobal('ProgressEvent', Event);

async function serve() {
  const { url } = await startTestService();
  const urlOf = (path: string) => `${url}/static/${path.replace(`${settings.assetUrl}/`, '')}`;
  return { urlOf, load: (path: string) => new GLTFLoader().loadAsync(urlOf(path)) };
}

test('the catalogs hold 75 shown, 21 experimental and 7 legacy models, each with a URL of its own', () => {
  const counts = [GLTFCatalogs, ExperimentalCatalogs, LegacyCatalogs].map(
    (group) => Object.values(group).flat().length,
  );
  expect(counts).toEqual([75, 21, 7]);
  expect(new Set(entries.map((entry) => entry.gltfUrl)).size).toBe(103);
  expect(Math.min(...entries.map((entry) => entry.maxItems))).toBe(20);
});

test('every catalog model loads from the service with its clips and a plausible size', async () => {
  const { load } = await serve();
  for (const { gltfUrl, animations = {}, scale = 1 } of entries) {
    const model = await load(gltfUrl);
    const clips = model.animations.filter((clip) => clip.tracks.length).map((clip) => clip.name);
    expect(clips.sort(), gltfUrl).toEqual(Object.values(animations).filter(Boolean).sort());
    const { min, max } = new Box3().setFromObject(model.scene, true);
    const metres = Math.max(...max.clone().sub(min).toArray()) * scale;
    expect(metres, gltfUrl).toBeGreaterThan(0.15);
    expect(metres, gltfUrl).toBeLessThan(4.6);
  }
});

test('every thumbnail and sky is served', async () => {
  const { urlOf } = await serve();
  const images = [...entries, ...AtmosphericsCatalog].map((entry) => entry.thumbnailUrl);
  for (const image of [...images, ...AtmosphericsCatalog.map((preset) => preset.skyTextureUrl)]) {
    const response = await fetch(urlOf(image), { method: 'HEAD' });
    expect(response.headers.get('content-type'), image).toMatch(/^image\//);
  }
});

test('every asset path in the editor, the extensions and the game configuration has its file', () => {
  // Named by data tables, but never displayed.
  const unused = /tubeColor|rank\d/;
  const sources = [...filesIn('src/editor'), ...filesIn('src/extensions')].filter((file) =>
    /(?<!\.test)\.tsx?$/.test(file),
  );
  const text = [...sources, 'src/extensions/ball_game/service/defaultConfig.json']
    .map((file) => readFileSync(file, 'utf8'))
    .join('\n');
  // A whole string, or the part of a template after its base URL.
  const paths = [...text.matchAll(/(?:['"`]\/?|\}\/)(\w[\w/-]*\.(?:png|jpg|gltf|mp3))['"`]/g)].map(
    (match) => `/${match[1]}`,
  );
  const files = filesIn('service/static');
  expect(paths.length).toBeGreaterThan(10);
  expect(paths.filter((path) => !unused.test(path) && !files.some((file) => file.endsWith(path)))).toEqual(
    [],
  );
});

test.each([
  ['misc/cylinder/obj_Cylinder.gltf', [-1, -1, -1], [1, 1, 1]],
  ['splines/pipe/Pipe.gltf', [0, -1, -1], [1, 1, 1]],
  ['mesh-crop/box/edge1/ShapeL.gltf', [-0.5, -1, 0], [0.5, 0, 1]],
  ['spatial-notes/models/spatialTarget/spatialTarget.gltf', [-0.6, -0.6, -0.02], [0.6, 0.6, 0.02]],
  ['basketball/normalBall/obj_Basketball.gltf', [-0.5, -0.5, -0.5], [0.5, 0.5, 0.5]],
  ['brisko/example/ball/scene.gltf', [-0.5, -0.5, -0.5], [0.5, 0.5, 0.5]],
  ['prototyping/brisko/threeforthstube.gltf', [-2, -0.25, -2], [2, 0.25, 2]],
  ['prototyping/brisko/Placement_Cylinder.gltf', [-0.35, 0, -0.35], [0.35, 1, 0.35]],
  ['gltf-placer/marvento/game/Coin/obj_GameWorld_Coin.gltf', [-0.275, 0, -0.05], [0.275, 0.55, 0.05]],
])('%s has the bounds that the code relies on', async (path, low, high) => {
  const { load } = await serve();
  const { min, max } = new Box3().setFromObject((await load(path)).scene, true);
  expect([...min, ...max]).toEqual([...low, ...high].map((value) => expect.closeTo(value, 1.7)));
});

test('the hoop has its clip, and no avatar reaches the camera that it follows', async () => {
  const { load } = await serve();
  expect((await load('basketball/hoop_copy/obj_Basketball_Hoop.gltf')).animations[0]?.name).toBe('Rotate');
  for (const kind of ['phone', 'remote']) {
    expect(new Box3().setFromObject((await load(`v2/avatars/${kind}/Avatar.gltf`)).scene).max.z).toBeLessThan(
      0.1,
    );
  }
});
