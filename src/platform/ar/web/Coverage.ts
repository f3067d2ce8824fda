import { type PerspectiveCamera, Ray, Vector3 } from 'three';
import { MAX_DISTANCE } from './FeatureScan';
import type { SurfaceHit, Surfaces } from './Surfaces';

/** The number of cells along each axis. */
export const GRID = new Vector3(80, 24, 80);
/** In metres. */
export const CELL_SIZE = 0.4;
/** How much of the grid lies below the camera, in metres. */
const BELOW_CAMERA = 3;
/** A surface is covered after four rays have hit its surroundings. */
const LEVEL_PER_HIT = 64;
const MAX_SURFACES = 8192;

export const DIRECTIONS = 36;
/** In metres. */
const STEP = 0.2;
const MAX_STEPS = 1024;
/** How many rays look for surfaces around the first position, and around each further step. */
const [FIRST_RAYS, RAYS_PER_STEP] = [3000, 500];

/**
 * What a recording has covered: the surfaces around the camera, its path, and the directions in which it has looked.
 * All of it is in preallocated arrays.
 */
export class Coverage {
  /** How well each cell of the grid is covered, from 0 to 255. */
  readonly levels = new Uint8Array(GRID.x * GRID.y * GRID.z);
  /** The minimum corner of the grid. */
  readonly origin = new Vector3();
  /** The known surfaces, covered or not, at most one per cell. */
  surfaceCount = 0;
  readonly cells = new Int32Array(MAX_SURFACES);
  /** The centers of their cells. */
  readonly points = new Float32Array(MAX_SURFACES * 3);
  readonly normals = new Float32Array(MAX_SURFACES * 3);
  /** Sums over the points, for their mean and variance. */
  sumX = 0;
  sumZ = 0;
  sumSquares = 0;
  /** X and Z of the camera's path: a ring buffer of the latest steps. */
  readonly path = new Float32Array(MAX_STEPS * 2);
  stepCount = 0;
  /** 1 for each direction in which the camera has looked, counterclockwise from -Z. */
  readonly directions = new Uint8Array(DIRECTIONS);
  /** Incremented whenever `levels` changes. */
  version = 0;
  private raysLeft = 0;
  private readonly isKnown = new Uint8Array(this.levels.length);
  private readonly ray = new Ray();
  private readonly gridPoint = new Vector3();

  /** Starts over, with the grid around a camera position. */
  reset({ x, y, z }: Vector3): void {
    this.origin.set(x - (GRID.x * CELL_SIZE) / 2, y - BELOW_CAMERA, z - (GRID.z * CELL_SIZE) / 2);
    this.levels.fill(0);
    this.isKnown.fill(0);
    this.directions.fill(0);
    this.surfaceCount = 0;
    this.sumX = 0;
    this.sumZ = 0;
    this.sumSquares = 0;
    this.stepCount = 0;
    this.raysLeft = FIRST_RAYS;
    this.version++;
  }

  get isFullTurn(): boolean {
    return !this.directions.includes(0);
  }

  /** Notes where the camera is and where it looks. */
  addPose({ position, matrixWorld, projectionMatrix }: PerspectiveCamera): void {
    const last = ((this.stepCount + MAX_STEPS - 1) % MAX_STEPS) * 2;
    const x = position.x - (this.path[last] as number);
    const z = position.z - (this.path[last + 1] as number);
    if (!this.stepCount || Math.hypot(x, z) > STEP) {
      const next = (this.stepCount++ % MAX_STEPS) * 2;
      this.raysLeft += RAYS_PER_STEP;
      this.path[next] = position.x;
      this.path[next + 1] = position.z;
    }
    const { elements } = matrixWorld;
    // Looking straight up or down says nothing about the direction.
    if (Math.abs(elements[9] as number) > 0.9) return;
    const yaw = Math.atan2(elements[8] as number, elements[10] as number);
    const halfView = Math.atan(1 / (projectionMatrix.elements[0] as number));
    const perDirection = (2 * Math.PI) / DIRECTIONS;
    const first = Math.round((yaw - halfView) / perDirection);
    const end = Math.round((yaw + halfView) / perDirection);
    for (let i = first; i < end; i++) this.directions[(i + DIRECTIONS) % DIRECTIONS] = 1;
  }

  /** Covers the surroundings of a point that the camera sees. */
  cover(hit: SurfaceHit): void {
    this.discover(hit);
    const { x, y, z } = this.toGrid(hit.point);
    for (let k = z - 1; k <= z + 1; k++) {
      for (let j = y - 1; j <= y + 1; j++) {
        for (let i = x - 1; i <= x + 1; i++) {
          const cell = cellAt(i, j, k);
          if (cell >= 0) this.levels[cell] = Math.min(255, (this.levels[cell] as number) + LEVEL_PER_HIT);
        }
      }
    }
    this.version++;
  }

  /**
   * Finds surfaces all around the camera, which may still have to be covered. Casts at most `maxRays`, and none once
   * the surroundings of a position are known.
   */
  explore(position: Vector3, surfaces: Surfaces, maxRays: number): void {
    this.ray.origin.copy(position);
    for (let i = 0; i < maxRays && this.raysLeft > 0; i++, this.raysLeft--) {
      this.ray.direction.randomDirection();
      const hit = surfaces.cast(this.ray, MAX_DISTANCE);
      if (hit) this.discover(hit);
    }
  }

  /** Adds the surface at a hit unless its cell has one. */
  private discover({ point, normal }: SurfaceHit): void {
    const center = this.toGrid(point);
    const cell = cellAt(center.x, center.y, center.z);
    if (cell < 0 || this.isKnown[cell] || this.surfaceCount === MAX_SURFACES) return;
    this.isKnown[cell] = 1;
    const slot = this.surfaceCount++;
    this.cells[slot] = cell;
    center
      .addScalar(0.5)
      .multiplyScalar(CELL_SIZE)
      .add(this.origin)
      .toArray(this.points, slot * 3);
    normal.toArray(this.normals, slot * 3);
    this.sumX += center.x;
    this.sumZ += center.z;
    this.sumSquares += center.x ** 2 + center.z ** 2;
  }

  /** The grid coordinates of the cell around a point. The result is reused. */
  private toGrid(point: Vector3): Vector3 {
    return this.gridPoint.subVectors(point, this.origin).divideScalar(CELL_SIZE).floor();
  }
}

function cellAt(i: number, j: number, k: number): number {
  if (i < 0 || j < 0 || k < 0 || i >= GRID.x || j >= GRID.y || k >= GRID.z) return -1;
  return (k * GRID.y + j) * GRID.x + i;
}
