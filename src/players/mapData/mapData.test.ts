import { afterEach, expect, test, vi } from 'vitest';
import { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { HalcyraMapDataService } from './HalcyraMapDataService';
import { HTTPTarsenService } from './HTTPTarsenService';
import { TarsenMapDataService } from './TarsenMapDataService';

const NAMES = [
  'lod-gltf-comp-0',
  'lod-gltf-comp-2',
  'lod-gltf-comp-10',
  'texture-jpg-4096',
  'texture-jpg-2048',
  'texture-jpg-512',
  'compressed-texture-jpg-1024',
];

/** A backend whose attachment URLs are their names. Returns the mocked `fetch`. */
function serve(names: string[] | 'missing') {
  const fetch = vi.fn(async (url: string, _init: RequestInit) => {
    if (names === 'missing') return new Response('', { status: 404 });
    if (url.endsWith('/attachments')) return Response.json(Object.fromEntries(names.map((n) => [n, n])));
    return Response.json(url.endsWith('/lifecycle') ? names : url.split('/').pop());
  });
  vi.stubGlobal('fetch', fetch);
  HalcyraClient.createSingleton('http://api/');
  return fetch;
}

const tarsen = () => new TarsenMapDataService('m', new HTTPTarsenService('http://api'));

afterEach(() => void vi.unstubAllGlobals());

test('the Halcyra service closes gaps and serves all lookups from one fetch', async () => {
  const fetch = serve(NAMES);
  const service = new HalcyraMapDataService('m');
  expect(
    await Promise.all([
      service.getGLTFURLs(),
      service.getGLTFTextureURLs(false, false, 2048),
      service.getGLTFTextureURLs(false, true),
      service.getPhysicsMeshURL(),
    ]),
  ).toEqual([
    ['lod-gltf-comp-0', 'lod-gltf-comp-2'],
    ['texture-jpg-2048'],
    ['compressed-texture-jpg-1024'],
    undefined,
  ]);
  expect(fetch).toHaveBeenCalledOnce();
  expect(await service.areCompressedAssetsAvailable()).toBe(true);
  expect(await service.areReUVedAssetsAvailable()).toBe(false);
});

test('attachments that the app injected are not fetched', async () => {
  const fetch = serve(NAMES);
  vi.stubGlobal('__exploreAttachments__', { 'low-poly-mesh': 'injected' });
  expect(await new HalcyraMapDataService('m').getPhysicsMeshURL()).toBe('injected');
  expect(fetch).not.toHaveBeenCalled();
});

test('the Tarsen service keeps each level at its index and requests only listed textures', async () => {
  const fetch = serve([...NAMES, 'reuved-lod-gltf-comp-3']);
  const service = tarsen();
  expect(await service.getGLTFURLs()).toEqual([
    'lod-gltf-comp-0',
    undefined,
    'lod-gltf-comp-2',
    'lod-gltf-comp-3',
  ]);
  expect(await service.getGLTFBinURLs()).toEqual([]);
  expect(await service.getGLTFTextureURLs(false, false, 1024)).toEqual(['texture-jpg-512']);
  expect(fetch.mock.calls.filter(([url]) => url.endsWith('/lifecycle'))).toHaveLength(1);
  expect(new Headers(fetch.mock.calls[0]?.[1].headers).get('Authorization')).toBe('');
});

test('an outage is not taken for a map without files', async () => {
  const service = new HalcyraMapDataService('m');
  vi.stubGlobal('fetch', async () => {
    throw new TypeError('offline');
  });
  HalcyraClient.createSingleton('http://api/');
  vi.useFakeTimers();
  const failed = expect(service.getPhysicsMeshURL()).rejects.toThrow('offline');
  await vi.runAllTimersAsync();
  vi.useRealTimers();
  await failed;
  serve(['low-poly-mesh']);
  expect(await service.getPhysicsMeshURL()).toBe('low-poly-mesh');
});

test('a refused request gives no result from Halcyra and rejects from Tarsen, and both cache it', async () => {
  serve('missing');
  const [halcyra, failing] = [new HalcyraMapDataService('m'), tarsen()];
  expect(await halcyra.getGLTFURLs()).toEqual([]);
  expect(await halcyra.getSkySphereTextureURL()).toBeUndefined();
  expect(await halcyra.areCompressedAssetsAvailable()).toBe(false);
  await expect(failing.getGLTFURLs()).rejects.toThrow();
  serve(NAMES);
  expect(await halcyra.getGLTFURLs()).toEqual([]);
  await expect(failing.getGLTFTextureURLs()).rejects.toThrow();
});
