import { readFile } from 'node:fs/promises';
import { promisify } from 'node:util';
import { type AsyncZippable, zip } from 'fflate';
import { placesFolder } from '../places';
import type { PlaceInfo } from '../places/types';
import { type Gltf, gltfToObj } from './gltfToObj';

const createZip = promisify<AsyncZippable, Uint8Array>(zip);

/** Zips a place's most detailed mesh and its texture for export. */
export async function zipMesh(place: PlaceInfo, format: 'gltf' | 'obj'): Promise<Uint8Array> {
  const read = (name: string) => readFile(`${placesFolder}/${place.name}/${name}`);
  const json = await read('lod-0.gltf');
  const gltf: Gltf = JSON.parse(json.toString());
  const files: AsyncZippable = {};
  // Images are already compressed.
  for (const { uri } of gltf.images) files[uri] = [await read(uri), { level: 0 }];
  const buffer = await read(gltf.buffers[0]?.uri ?? '');
  if (format === 'gltf') {
    files[`${place.name}.gltf`] = json;
    files[gltf.buffers[0]?.uri ?? ''] = buffer;
  } else {
    const material = `newmtl place\nKd 1 1 1\nmap_Kd ${gltf.images[0]?.uri}\n`;
    files[`${place.name}.obj`] = Buffer.from(`mtllib ${place.name}.mtl\n${gltfToObj(gltf, buffer)}`);
    files[`${place.name}.mtl`] = Buffer.from(material);
  }
  return createZip(files);
}
