import {
  type BufferGeometry,
  LinearMipmapNearestFilter,
  Mesh,
  type MeshBasicMaterial,
  type ShaderMaterial,
  type Texture,
} from 'three';
import { parsing } from '#/loading/keepLoading';
import { fetchModelFiles, type ModelFiles } from './fetchModelFiles';
import { gpuTier } from './gpuTier';
import { mergePrimitives } from './mergePrimitives';
import { parseModelFiles } from './parseModelFiles';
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
  const downloaded = files ?? (await fetchModelFiles(url));
  return parsing(url, () => createPlaceMesh(downloaded, crop));
}

async function createPlaceMesh(files: ModelFiles, crop?: CropUniforms): Promise<PlaceMesh> {
  const { scene } = await parseModelFiles(files);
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
  if (!first) throw new Error('There is no textured mesh');
  for (const texture of textures) {
    if (gpuTier() > 0) texture.anisotropy = 8;
    else texture.minFilter = LinearMipmapNearestFilter;
  }
  const mesh = new Mesh(mergePrimitives(primitives), materials);
  mesh.renderOrder = PLACE_RENDER_ORDER;
  return { mesh, textures: [first, ...others] };
}
