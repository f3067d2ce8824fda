import { ImageBitmapLoader, LoaderUtils, LoadingManager } from 'three';
import { type GLTF, GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import type { ModelFiles } from './fetchModelFiles';

/** Parses a downloaded glTF model without requesting anything. */
export function parseModelFiles({ url, file, buffers, images }: ModelFiles): Promise<GLTF> {
  const base = LoaderUtils.extractUrlBase(url);
  const imageLoader = new ImageBitmapLoader();
  imageLoader.load = (imageURL, onLoad, _, onError) => {
    const [, image] = [...images].find(([uri]) => LoaderUtils.resolveURL(uri, base) === imageURL) ?? [];
    if (image) onLoad?.(image);
    else onError?.(new Error('This image could not be loaded'));
  };
  const loader = new GLTFLoader(new LoadingManager().addHandler(/^(?!data:)/, imageLoader));
  loader.register((parser) => ({
    name: 'preloaded_buffers',
    loadBufferView(index) {
      const { buffer, byteOffset = 0, byteLength } = parser.json.bufferViews[index];
      const bytes = buffers[buffer]?.slice(byteOffset, byteOffset + byteLength);
      return bytes ? Promise.resolve(bytes) : null;
    },
  }));
  return loader.parseAsync(file, base);
}
