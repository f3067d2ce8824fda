import {
  type BufferGeometry,
  ImageBitmapLoader,
  LinearMipmapNearestFilter,
  LoaderUtils,
  LoadingManager,
  Mesh,
  type MeshBasicMaterial,
  type ShaderMaterial,
  type Texture,
} from 'three';
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import type { ModelFiles } from './fetchModelFiles';
import { gpuTier } from './gpuTier';
import { mergePrimitives } from './mergePrimitives';
import { type CropUniforms, placeMaterial } from './placeMaterial';

/** A place renders before everything but the sky, so that occluders hide only placed objects. */
export const PLACE_RENDER_ORDER = -2;

export interface PlaceMesh {
  mesh: Mesh<BufferGeometry, ShaderMaterial[]>;
  textures: [Texture, ...Texture[]];
}

/** Loads the glTF file of a captured place as one mesh in world coordinates, from `files` if they are preloaded. */
export async function loadPlaceMesh(
  url: string,
  crop?: CropUniforms,
  files?: ModelFiles,
): Promise<PlaceMesh> {
  const { scene } = await (files ? parseModel(files) : new GLTFLoader().loadAsync(url));
  const primitives: Mesh[] = [];
  const materials: ShaderMaterial[] = [];
  const textures = new Set<Texture>();
  scene.updateMatrixWorld(true);
  scene.traverse((node) => {
    if (!(node instanceof Mesh)) return;
    const { map, side } = node.material as MeshBasicMaterial;
    if (!map) return;
    textures.add(map);
    primitives.push(node);
    materials.push(placeMaterial(map, side, crop));
  });
  const [first, ...others] = textures;
  if (!first) throw new Error(`There is no textured mesh at ${url}`);
  for (const texture of textures) {
    if (gpuTier() > 0) texture.anisotropy = 8;
    else texture.minFilter = LinearMipmapNearestFilter;
  }
  const mesh = new Mesh(mergePrimitives(primitives), materials);
  mesh.renderOrder = PLACE_RENDER_ORDER;
  return { mesh, textures: [first, ...others] };
}

function parseModel({ url, json, buffers, images }: ModelFiles) {
  const base = LoaderUtils.extractUrlBase(url);
  const imageLoader = new ImageBitmapLoader();
  imageLoader.load = (imageURL, onLoad) => {
    for (const [uri, image] of images) if (LoaderUtils.resolveURL(uri, base) === imageURL) onLoad?.(image);
  };
  const loader = new GLTFLoader(new LoadingManager().addHandler(/./, imageLoader));
  loader.register((parser) => ({
    name: 'preloaded_buffers',
    loadBufferView(index) {
      const { buffer, byteOffset = 0, byteLength } = parser.json.bufferViews[index];
      const bytes = buffers[buffer]?.slice(byteOffset, byteOffset + byteLength);
      return bytes ? Promise.resolve(bytes) : null;
    },
  }));
  return loader.parseAsync(json, base);
}
