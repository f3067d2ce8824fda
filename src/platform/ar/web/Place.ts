import {
  EquirectangularReflectionMapping,
  type Material,
  Matrix4,
  Mesh,
  type MeshBasicMaterial,
  Scene,
  SRGBColorSpace,
  type Texture,
  TextureLoader,
  Vector3,
} from 'three';
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import { builtInRoom } from './builtInRoom';
import { placeMaterial } from './placeMaterial';
import { Surfaces } from './Surfaces';

interface Start {
  position: Vector3;
  target: Vector3;
}

const EYES = 1.6;
const SAMPLED = 256;

/** A real place as far as a browser can be in one: what the camera sees and what AR finds there. */
export class Place {
  /** The place by itself, as light comes from it. */
  readonly scene = new Scene();
  readonly surfaces: Surfaces;
  private readonly colors: ImageData | undefined;

  constructor(
    readonly mesh: Mesh,
    readonly start: Start,
    readonly sky?: Texture,
  ) {
    mesh.receiveShadow = true;
    this.scene.add(mesh);
    this.scene.background = sky ?? null;
    this.scene.updateMatrixWorld(true);
    this.surfaces = new Surfaces(mesh.geometry);
    this.colors = sample(picture(mesh.material as Material));
  }

  /** The colour of a spot of the place's picture, as its red, green and blue in one list. */
  colorAt(u: number, v: number): ArrayLike<number> {
    if (!this.colors) return WHITE;
    const wrap = (value: number) => Math.min(SAMPLED - 1, Math.floor((value - Math.floor(value)) * SAMPLED));
    const at = (wrap(v) * SAMPLED + wrap(u)) * 4;
    return this.colors.data.subarray(at, at + 3);
  }

  dispose(): void {
    this.mesh.geometry.dispose();
    picture(this.mesh.material as Material)?.dispose();
    (this.mesh.material as Material).dispose();
    this.sky?.dispose();
  }
}

const WHITE = [255, 255, 255];

const picture = (material: Material): Texture | undefined =>
  (material as unknown as { uniforms?: { picture?: { value: Texture } } }).uniforms?.picture?.value;

/** A small copy of the picture, to read colours from; its first row belongs to v = 0. */
function sample(texture: Texture | undefined): ImageData | undefined {
  const canvas = document.createElement('canvas');
  canvas.width = SAMPLED;
  canvas.height = SAMPLED;
  const context = canvas.getContext('2d', { willReadFrequently: true });
  if (!texture || !context) return undefined;
  if (texture.flipY) context.setTransform(1, 0, 0, -1, 0, SAMPLED);
  context.drawImage(texture.image as CanvasImageSource, 0, 0, SAMPLED, SAMPLED);
  return context.getImageData(0, 0, SAMPLED, SAMPLED);
}

/** Fetches a place by its folder, or by one of its mesh files. */
export async function loadPlace(address: string): Promise<Place> {
  const mesh = /\.gl(tf|b)$/.test(address) ? address : `${address}/lod-0.gltf`;
  const folder = mesh.slice(0, mesh.lastIndexOf('/'));
  const [{ scene }, start, sky] = await Promise.all([
    new GLTFLoader().loadAsync(mesh),
    loadStart(folder),
    new TextureLoader().loadAsync(`${folder}/sky.jpg`).catch(() => undefined),
  ]);
  let body: Mesh | undefined;
  scene.updateMatrixWorld(true);
  scene.traverse((node) => {
    if (node instanceof Mesh) body ??= node;
  });
  if (!body) throw new Error(`There is nothing to see at ${mesh}`);
  const { map } = body.material as MeshBasicMaterial;
  if (!map) throw new Error(`The place at ${mesh} has no picture`);
  map.anisotropy = 8;
  if (sky) {
    sky.mapping = EquirectangularReflectionMapping;
    sky.colorSpace = SRGBColorSpace;
  }
  const geometry = body.geometry.applyMatrix4(new Matrix4().copy(body.matrixWorld));
  if (!geometry.hasAttribute('normal')) geometry.computeVertexNormals();
  return new Place(new Mesh(geometry, placeMaterial(map)), start, sky);
}

/** The place that stands ready without a service. */
export function spareRoom(): Place {
  const { mesh, start } = builtInRoom();
  return new Place(mesh, start);
}

async function loadStart(folder: string): Promise<Start> {
  const start = { position: new Vector3(0, EYES, 0), target: new Vector3(0, EYES, -1) };
  const answer = await fetch(`${folder}/place.json`);
  if (!answer.ok) return start;
  const { start: given } = (await answer.json()) as { start?: Partial<Record<keyof Start, Vector3>> };
  if (given?.position) start.position.copy(given.position);
  if (given?.target) start.target.copy(given.target);
  return start;
}
