import {
  Mesh,
  Scene,
  SphereGeometry,
  SRGBColorSpace,
  type Texture,
  TextureLoader,
  type Vector2,
  Vector3,
} from 'three';
import { fetchOptionalFile } from '#/loading/fetchFile';
import { loadPlaceMesh, PLACE_RENDER_ORDER } from '#/renderer/loadPlaceMesh';
import { placeMaterial } from '#/renderer/placeMaterial';
import { builtInRoom } from './builtInRoom';
import { Surfaces } from './Surfaces';

interface StartPose {
  position: Vector3;
  target: Vector3;
}

const EYE_HEIGHT = 1.6;
const SAMPLE_SIZE = 256;

/** A captured place that simulates the camera feed and AR surfaces in a browser. */
export class Place {
  /** A scene with only the place, used to build the environment map. */
  readonly scene = new Scene();
  readonly surfaces: Surfaces;
  private readonly colors: ImageData | undefined;

  constructor(
    readonly mesh: Mesh,
    private readonly texture: Texture,
    readonly start: StartPose,
    private readonly sky?: Texture,
    /** The name of its folder; "" for the fallback place. */
    readonly name = '',
  ) {
    mesh.receiveShadow = true;
    mesh.geometry.deleteAttribute('normal');
    if (sky) mesh.add(new Mesh(SKY, placeMaterial(sky)));
    mesh.traverse((child) => {
      child.renderOrder = PLACE_RENDER_ORDER;
    });
    this.scene.add(mesh);
    this.scene.updateMatrixWorld(true);
    this.surfaces = new Surfaces(mesh.geometry);
    this.colors = sample(this.texture);
  }

  /** The RGB colour of the place's texture at a UV coordinate. */
  colorAt({ x: u, y: v }: Vector2): ArrayLike<number> {
    if (!this.colors) return WHITE;
    const wrap = (value: number) =>
      Math.min(SAMPLE_SIZE - 1, Math.floor((value - Math.floor(value)) * SAMPLE_SIZE));
    const offset = (wrap(v) * SAMPLE_SIZE + wrap(u)) * 4;
    return this.colors.data.subarray(offset, offset + 3);
  }

  dispose(): void {
    this.mesh.geometry.dispose();
    this.mesh.traverse((child) => {
      for (const material of [(child as Mesh).material].flat()) material.dispose();
    });
    this.texture.dispose();
    this.sky?.dispose();
  }
}

const WHITE = [255, 255, 255];
/** An inward-facing sphere, oriented for an equirectangular sky texture. */
const SKY = new SphereGeometry(1000, 48, 24).scale(-1, 1, 1).rotateY(Math.PI).deleteAttribute('normal');

/** Downscales the texture for colour sampling; the first row is v = 0. */
function sample(texture: Texture): ImageData | undefined {
  const canvas = document.createElement('canvas');
  canvas.width = SAMPLE_SIZE;
  canvas.height = SAMPLE_SIZE;
  const context = canvas.getContext('2d', { willReadFrequently: true });
  if (!context) return undefined;
  if (texture.flipY) context.setTransform(1, 0, 0, -1, 0, SAMPLE_SIZE);
  context.drawImage(texture.image as CanvasImageSource, 0, 0, SAMPLE_SIZE, SAMPLE_SIZE);
  return context.getImageData(0, 0, SAMPLE_SIZE, SAMPLE_SIZE);
}

/** Fetches a place by its folder, or by one of its mesh files. */
export async function loadPlace(path: string): Promise<Place> {
  const url = /\.gl(tf|b)$/.test(path) ? path : `${path}/lod-0.gltf`;
  const folder = url.slice(0, url.lastIndexOf('/'));
  const [{ mesh, textures }, start, sky] = await Promise.all([
    loadPlaceMesh(url),
    loadStart(folder),
    loadSky(folder),
  ]);
  return new Place(mesh, textures[0], start, sky, folder.split('/').pop());
}

/** The built-in fallback room; needs no service. */
export function fallbackPlace(): Place {
  const { mesh, map, start } = builtInRoom();
  return new Place(mesh, map, start);
}

/** Resolves to undefined if the place has no readable sky. */
async function loadSky(folder: string): Promise<Texture | undefined> {
  const file = await fetchOptionalFile(`${folder}/sky.jpg`);
  if (!file) return undefined;
  const url = URL.createObjectURL(await file.blob());
  const sky = await new TextureLoader().loadAsync(url).catch(() => undefined);
  URL.revokeObjectURL(url);
  if (sky) sky.colorSpace = SRGBColorSpace;
  return sky;
}

async function loadStart(folder: string): Promise<StartPose> {
  const start = { position: new Vector3(0, EYE_HEIGHT, 0), target: new Vector3(0, EYE_HEIGHT, -1) };
  const file = await fetchOptionalFile(`${folder}/place.json`);
  if (!file) return start;
  const { start: stored } = (await file.json()) as { start?: Partial<Record<keyof StartPose, Vector3>> };
  if (stored?.position) start.position.copy(stored.position);
  if (stored?.target) start.target.copy(stored.target);
  return start;
}
