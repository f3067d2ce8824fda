import { expect, test, vi } from 'vitest';
import { MaterialComponent } from '../render/MaterialComponent';
import { GLTFModelComponent } from '../render/renderComponents';
import { Scene } from '../scene/Scene';
import { MaterialAsset } from './Asset';
import { AssetCacheManager } from './AssetCacheManager';
import { AssetLib } from './AssetLib';

const changedMaterials = (library: AssetLib) =>
  Array.from(library.delta().getDirtyOfType(MaterialAsset), ({ assetDef }) => assetDef.type);

test('a library reports its definitions once, and an invalid material is not added', () => {
  const models = { tree: {}, default: {} };
  const library = new AssetLib({ materials: { GROUND: { type: 'GROUND', own: true } }, models });
  expect(models).toEqual({ tree: { _uri: 'tree' }, default: { _uri: 'default' } });
  expect(library.materials.GROUND?.assetDef).not.toHaveProperty('own');
  const builtIn = ['PHYSICAL', 'UNLIT', 'OCCLUDER', 'SKYBOX', 'GROUND', 'PHYSICAL_FOG'];
  expect(changedMaterials(library)).toEqual(['GROUND', ...builtIn]);

  const delta = library.delta();
  library.clean();
  expect(library.materials.GROUND?.isDirty()).toBe(false);
  library.addMaterial({ type: 'PAINT' });
  expect(() => library.addMaterial({ type: 'PAINT', shaderModifiers: { Anywhere: '' } })).toThrow(
    'Error validating shader modifiers for material PAINT: Invalid shader modifier entry point Anywhere!',
  );
  expect(changedMaterials(library)).toEqual(['PAINT']);
  expect(delta.empty()).toBe(true);
});

const typeError = (name: string, type: string) =>
  `[AssetLib] Expected a string for ${name} but received ${type} instead!`;

test.each<[object, string | null]>([
  [{ metalShader: { uri: 'a.metal' }, vertexShaderName: 'v', fragmentShaderName: 'f' }, null],
  [{ metalShader: { uri: 'a.metal' }, vertexShaderName: 1 }, typeError('vertexShaderName', 'number')],
  [{ metalShader: ['a'] }, typeError('uri', 'undefined')],
  [{ metalShader: '', vertexShader: 'v' }, typeError('fragmentShader', 'undefined')],
  [{ vertexShader: null }, typeError('vertexShader', 'object')],
  [{ vertexShader: [1] }, typeError('vertexShader', 'object')],
  [{ vertexShader: ['void main'] }, 'the first element of the array is a string which could be the shader.'],
  [
    { vertexShader: { uri: 'a' } },
    "the object has a key 'uri' with a string value which could be the shader.",
  ],
])('shader source %j', (shaderSource, message) => {
  const add = () => new AssetLib().addMaterial({ type: 'X', shaderSource: shaderSource as never });
  if (message) expect(add).toThrow(message);
  else add();
});

function createCache() {
  const sent: Record<string, number>[] = [];
  const listeners = new Map<string, (payload?: unknown) => void>();
  const listen = (event: string) => (listener: (payload: never) => void) => {
    listeners.set(event, listener as (payload?: unknown) => void);
    return { remove() {} };
  };
  const prepopulate = vi.fn(async () => {});
  const manager = new AssetCacheManager({
    onAssetCacheCompletedRequest: listen('fetched'),
    onReceiveMemoryWarning: listen('warning'),
    updateCachesWithChanges: async (changes) => void sent.push(changes),
    prepopulateGLTFRecord: prepopulate,
  });
  const scene = new Scene();
  const frame = (ms = 0) => {
    manager.notifyUpdateView(ms, { scene });
    scene.clean();
    return sent.splice(0);
  };
  const fetched = (uri: string, size?: number) => {
    listeners.get('fetched')?.({ uri, size });
    return sent.splice(0);
  };
  const warn = () => {
    listeners.get('warning')?.();
    return sent.splice(0);
  };
  const use = (uri: string) => {
    const model = new GLTFModelComponent({ uri });
    scene.createEntity().attach(model);
    return model;
  };
  manager.notifyCreateScene();
  return { manager, scene, sent, frame, fetched, warn, use, prepopulate };
}

test('the smallest used assets stay in memory, and are restored gradually after a memory warning', () => {
  const { frame, fetched, warn, use } = createCache();
  for (const uri of ['100', '200', '60', 'never fetched']) use(uri);
  expect(frame()).toEqual([]);
  expect(fetched('200', 200e6)).toEqual([{ 200: 2 }]);
  expect(fetched('100', 100e6)).toEqual([{ 100: 2 }]);
  expect(fetched('60', 60e6)).toEqual([{ 200: 1, 60: 2 }]);
  expect(warn()).toEqual([{ 60: 1, 100: 1 }]);
  expect([5, 5, 5, 5].map((seconds) => frame(seconds * 1000))).toEqual([[{ 60: 2 }], [], [{ 100: 2 }], []]);
});

test('persistent assets stay, the others only while the scene shows them', () => {
  const { manager, frame, fetched, use, sent, prepopulate } = createCache();
  manager.setPersistentAsset('always');
  manager.setPersistentAsset('always');
  expect(prepopulate).toHaveBeenCalledTimes(1);
  manager.setMemCacheLimit(10);
  expect(fetched('always', 4)).toEqual([{ always: 2 }]);
  use('a');
  use('b');
  frame();
  fetched('a', 5);
  expect(fetched('b', 6)).toEqual([]);
  manager.notifyHideScene();
  manager.notifyShowScene();
  manager.setMemCacheLimit(9);
  manager.notifyDeleteScene();
  expect(sent).toEqual([{ a: 1 }, { a: 2 }, { a: 1 }]);
});

test('a replaced texture is released, also when its component was replaced', () => {
  const { scene, frame, fetched } = createCache();
  const material = new MaterialComponent({
    type: 'PHYSICAL',
    map: { uri: 'old' },
    normalMap: 'same',
    aoMap: 'same',
  });
  const entity = scene.createEntity().attach(material);
  frame();
  fetched('old', 1);
  fetched('same', 1);
  fetched('new', 1);
  material.setState({ map: 'new', aoMap: null });
  expect(frame()).toEqual([{ old: 1, new: 2 }]);
  material.setState({ baseColor: 1 });
  expect(frame()).toEqual([]);
  entity.detach(MaterialComponent);
  entity.attach(new MaterialComponent({ type: 'PHYSICAL', map: 'old' }));
  expect(frame()).toEqual([{ same: 1, new: 1, old: 2 }]);
  entity.remove();
  expect(frame()).toEqual([{ old: 1 }]);
});
