import { type PerspectiveCamera, Ray, Vector2, Vector3 } from 'three';
import type { PointCloud } from '#/renderer/PointCloud';
import type { Coverage } from './Coverage';
import type { DeviceCamera } from './DeviceCamera';
import type { Place } from './Place';
import type { Plane } from './Surfaces';

const RAYS_PER_SECOND = 300;
const MAX_RAYS_PER_FRAME = 24;
export const MAX_DISTANCE = 12;
/** Minimum contrast for an edge or corner. */
const MIN_DETAIL = 0.025;
/** Size of the spatial hash of occupied cells. Distant cells may collide. */
const CELLS = 1 << 16;

/** Simulates AR feature points on visible surfaces, at most one per grid cell. */
export class FeatureScan {
  /** Fraction of recent rays that hit a nearby surface, from 0 to 1. */
  visibility = 0;
  private readonly cells = new Int32Array(CELLS);
  private pendingRays = 0;
  private readonly ray = new Ray();
  private readonly target = new Vector3();
  private readonly uv = new Vector2();

  constructor(
    private readonly cloud: PointCloud,
    private readonly onPlane: (plane: Plane) => void,
  ) {}

  reset(): void {
    this.cells.fill(0);
    this.visibility = 0;
    this.cloud.clear();
  }

  /** With a `deviceCamera`, the place only provides depth. `coverage` notes the surfaces that are hit. */
  update(
    delta: number,
    time: number,
    camera: PerspectiveCamera,
    place: Place,
    deviceCamera?: DeviceCamera,
    coverage?: Coverage,
  ): void {
    this.pendingRays = Math.min(MAX_RAYS_PER_FRAME, this.pendingRays + delta * RAYS_PER_SECOND);
    for (; this.pendingRays >= 1; this.pendingRays--) {
      const x = Math.random() * 1.9 - 0.95;
      const y = Math.random() * 1.9 - 0.95;
      const isHit =
        (!deviceCamera || deviceCamera.detailAt(x, y) > MIN_DETAIL) &&
        this.castRay(x, y, time, camera, place, deviceCamera, coverage);
      this.visibility += ((isHit ? 1 : 0) - this.visibility) * 0.01;
    }
  }

  private castRay(
    x: number,
    y: number,
    time: number,
    camera: PerspectiveCamera,
    place: Place,
    deviceCamera: DeviceCamera | undefined,
    coverage: Coverage | undefined,
  ): boolean {
    this.ray.origin.copy(camera.position);
    this.ray.direction
      .copy(this.target.set(x, y, 0.5).unproject(camera))
      .sub(camera.position)
      .normalize();
    const hit = place.surfaces.cast(this.ray, MAX_DISTANCE);
    if (!hit) return false;
    coverage?.cover(hit);
    if (hit.plane && place.surfaces.addPoint(hit.plane)) this.onPlane(hit.plane);
    if (!this.claimCell(hit.point)) return true;
    const color = deviceCamera
      ? deviceCamera.colorAt(x, y)
      : place.colorAt(place.surfaces.uvAt(hit, this.uv));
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
  private claimCell({ x, y, z }: Vector3): boolean {
    const { spacing } = this.cloud;
    const [i, j, k] = [Math.floor(x / spacing), Math.floor(y / spacing), Math.floor(z / spacing)];
    const hash = (Math.imul(i, 73856093) ^ Math.imul(j, 19349663) ^ Math.imul(k, 83492791)) | 1;
    const cell = (hash >>> 4) % CELLS;
    if (this.cells[cell] === hash) return false;
    this.cells[cell] = hash;
    return true;
  }
}
