import { type PerspectiveCamera, Ray, Vector2, Vector3 } from 'three';
import type { PointCloud } from '#/renderer/PointCloud';
import type { DeviceCamera } from './DeviceCamera';
import type { Place } from './Place';
import type { Plane } from './Surfaces';

const LOOKS_PER_SECOND = 300;
const MOST_LOOKS = 24;
const FARTHEST = 12;
/** Minimum contrast for an edge or corner. */
const LEAST_DETAIL = 0.025;
/** Size of the spatial hash of occupied cells. Distant cells may collide. */
const CELLS = 1 << 16;

/** Simulates AR feature points on visible surfaces, at most one per grid cell. */
export class FeatureScan {
  /** Fraction of recent rays that hit a nearby surface, from 0 to 1. */
  visibility = 0;
  private readonly cells = new Int32Array(CELLS);
  private due = 0;
  private readonly ray = new Ray();
  private readonly target = new Vector3();
  private readonly spot = new Vector2();

  constructor(
    private readonly cloud: PointCloud,
    private readonly onPlane: (plane: Plane) => void,
  ) {}

  reset(): void {
    this.cells.fill(0);
    this.visibility = 0;
    this.cloud.clear();
  }

  /** With a `deviceCamera`, the place only provides depth. */
  update(delta: number, time: number, camera: PerspectiveCamera, place: Place, eye?: DeviceCamera): void {
    this.due = Math.min(MOST_LOOKS, this.due + delta * LOOKS_PER_SECOND);
    for (; this.due >= 1; this.due--) {
      const x = Math.random() * 1.9 - 0.95;
      const y = Math.random() * 1.9 - 0.95;
      const met = (!eye || eye.detailAt(x, y) > LEAST_DETAIL) && this.look(x, y, time, camera, place, eye);
      this.visibility += ((met ? 1 : 0) - this.visibility) * 0.01;
    }
  }

  private look(
    x: number,
    y: number,
    time: number,
    camera: PerspectiveCamera,
    place: Place,
    eye: DeviceCamera | undefined,
  ): boolean {
    this.ray.origin.copy(camera.position);
    this.ray.direction
      .copy(this.target.set(x, y, 0.5).unproject(camera))
      .sub(camera.position)
      .normalize();
    const hit = place.surfaces.cast(this.ray, FARTHEST);
    if (!hit) return false;
    if (hit.plane && place.surfaces.noteSeen(hit.plane)) this.onPlane(hit.plane);
    if (!this.claim(hit.point)) return true;
    const color = eye ? eye.colorAt(x, y) : place.colorAt(place.surfaces.textureSpot(hit, this.spot));
    this.cloud.add(
      hit.point.x,
      hit.point.y,
      hit.point.z,
      color[0] as number,
      color[1] as number,
      color[2] as number,
      time,
    );
    return true;
  }

  /** Returns true if this cell was empty. */
  private claim({ x, y, z }: Vector3): boolean {
    const { spacing } = this.cloud;
    const [i, j, k] = [Math.floor(x / spacing), Math.floor(y / spacing), Math.floor(z / spacing)];
    const hash = (Math.imul(i, 73856093) ^ Math.imul(j, 19349663) ^ Math.imul(k, 83492791)) | 1;
    const cell = (hash >>> 4) % CELLS;
    if (this.cells[cell] === hash) return false;
    this.cells[cell] = hash;
    return true;
  }
}
