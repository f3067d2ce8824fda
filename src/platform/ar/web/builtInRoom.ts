import {
  BoxGeometry,
  type BufferGeometry,
  CanvasTexture,
  Mesh,
  PlaneGeometry,
  SRGBColorSpace,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { placeMaterial } from '#/renderer/placeMaterial';

const WIDTH = 5;
const DEPTH = 6;
const HEIGHT = 2.8;
const TILE = 256;

type DrawTile = (c: CanvasRenderingContext2D) => void;

/** Rises and falls with the light of a window at the far end. */
function gradient(from: string, to: string): DrawTile {
  return (c) => {
    const fill = c.createLinearGradient(0, 0, 0, TILE);
    fill.addColorStop(0, from);
    fill.addColorStop(1, to);
    c.fillStyle = fill;
    c.fillRect(0, 0, TILE, TILE);
  };
}

const boards: DrawTile = (c) => {
  gradient('#d9b48a', '#a97f57')(c);
  for (let board = 0; board < 8; board++) {
    c.fillStyle = `rgba(${board % 3 ? '90,55,25' : '255,230,190'},${0.06 + 0.05 * ((board * 5) % 3)})`;
    c.fillRect(board * 32, 0, 31, TILE);
    c.fillStyle = 'rgba(60,35,15,0.45)';
    c.fillRect(board * 32 + 31, 0, 1, TILE);
    c.fillRect(board * 32, (board * 91) % TILE, 31, 1);
  }
};

const windowWall: DrawTile = (c) => {
  gradient('#f1ece4', '#d8cfc4')(c);
  c.fillStyle = '#ffffff';
  c.fillRect(78, 52, 100, 112);
  const sky = c.createLinearGradient(0, 58, 0, 158);
  sky.addColorStop(0, '#a9d3f5');
  sky.addColorStop(1, '#f4f8f2');
  c.fillStyle = sky;
  for (const x of [84, 131]) c.fillRect(x, 58, 41, 100);
};

const rug: DrawTile = (c) => {
  gradient('#3f6f7d', '#315762')(c);
  c.strokeStyle = '#e9dcc3';
  c.lineWidth = 6;
  for (const inset of [14, 44, 74]) c.strokeRect(inset, inset, TILE - 2 * inset, TILE - 2 * inset);
};

/** The room's textures, packed into one atlas. */
const TILES: DrawTile[] = [
  boards,
  gradient('#efe9e0', '#cfc5b8'),
  windowWall,
  rug,
  gradient('#c98f5c', '#8a5a35'),
  gradient('#d8694f', '#a9452f'),
  gradient('#fbf8f3', '#ece6dd'),
];
const [BOARDS, WALL, WINDOW, RUG, WOOD, RED, CEILING] =
  TILES.keys() as unknown as Iterable<number> as number[];

function createAtlas(): CanvasTexture {
  const canvas = document.createElement('canvas');
  canvas.width = TILE * TILES.length;
  canvas.height = TILE;
  const c = canvas.getContext('2d') as CanvasRenderingContext2D;
  TILES.forEach((tile, i) => {
    c.save();
    c.translate(i * TILE, 0);
    c.beginPath();
    c.rect(0, 0, TILE, TILE);
    c.clip();
    tile(c);
    c.restore();
  });
  const atlas = new CanvasTexture(canvas);
  atlas.colorSpace = SRGBColorSpace;
  atlas.generateMipmaps = false;
  atlas.minFilter = atlas.magFilter;
  return atlas;
}

function mapToTile(geometry: BufferGeometry, tile = 0): BufferGeometry {
  const uv = geometry.getAttribute('uv');
  for (let i = 0; i < uv.count; i++) {
    uv.setXY(i, (tile + 0.01 + uv.getX(i) * 0.98) / TILES.length, 0.01 + uv.getY(i) * 0.98);
  }
  return geometry;
}

const wall = (width: number, tile: number | undefined) => mapToTile(new PlaneGeometry(width, HEIGHT), tile);
const box = (w: number, h: number, d: number, x: number, y: number, z: number, tile: number | undefined) =>
  mapToTile(new BoxGeometry(w, h, d), tile).translate(x, y + h / 2, z);

/** A small fallback room. */
export function builtInRoom() {
  const floor = mapToTile(new PlaneGeometry(WIDTH, DEPTH), BOARDS).rotateX(-Math.PI / 2);
  const geometry = mergeGeometries([
    floor,
    mapToTile(new PlaneGeometry(WIDTH, DEPTH), CEILING)
      .rotateX(Math.PI / 2)
      .translate(0, HEIGHT, 0),
    wall(WIDTH, WINDOW).translate(0, HEIGHT / 2, -DEPTH / 2),
    wall(WIDTH, WALL)
      .rotateY(Math.PI)
      .translate(0, HEIGHT / 2, DEPTH / 2),
    wall(DEPTH, WALL)
      .rotateY(Math.PI / 2)
      .translate(-WIDTH / 2, HEIGHT / 2, 0),
    wall(DEPTH, WALL)
      .rotateY(-Math.PI / 2)
      .translate(WIDTH / 2, HEIGHT / 2, 0),
    box(2.4, 0.01, 1.7, 0, 0, -0.6, RUG),
    box(1.5, 0.05, 0.7, -1.6, 0.7, -2.4, WOOD),
    ...[-2.3, -0.9].map((x) => box(0.06, 0.7, 0.6, x, 0, -2.4, WOOD)),
    box(1.9, 0.42, 0.85, 1.5, 0, -2.3, RED),
    box(1.9, 0.45, 0.2, 1.5, 0.42, -2.65, RED),
  ]);
  const map = createAtlas();
  return {
    mesh: new Mesh(geometry, placeMaterial(map)),
    map,
    start: { position: new Vector3(0, 1.6, 2), target: new Vector3(0, 1.2, -1) },
  };
}
