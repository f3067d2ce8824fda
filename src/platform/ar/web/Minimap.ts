import type { PerspectiveCamera } from 'three';
import { CELL_SIZE, type Coverage, DIRECTIONS } from './Coverage';

const FRAME_INTERVAL_MS = 40;
const MAX_PIXEL_RATIO = 2;
const EYE_HEIGHT = 1.6;
/** The elevation from which the map is seen: its sine and cosine. */
const [SIN, COS] = [Math.sin(0.85), Math.cos(0.85)];
/** The minimum and maximum distance from the center to the rim, in metres. */
const [MIN_REACH, MAX_REACH] = [3, 9];
/** How much of the way to a new center or scale the map goes in each frame. */
const EASE = 0.1;

/** Relative to the map's radius. */
const BEAM_LENGTH = 0.8;

const COLORS = {
  ring: 'rgba(255, 255, 255, 0.24)',
  seen: '#b18cff',
  complete: '#4fcea1',
  path: '#ff9dbf',
  camera: '#fff',
};
/** Red, green, blue and alpha of a surface before and after it has been covered. */
const MISSING = [168, 172, 190, 150] as const;
const COVERED = [190, 155, 255, 255] as const;

/**
 * A small 3D map of a recording, turned so that the camera looks up. Surfaces are grey until they are covered, and the
 * ring shows in which directions the camera has looked.
 *
 * It is rendered on the CPU: a few thousand dots take less time than a second WebGL view.
 */
export class Minimap {
  private readonly canvas = document.createElement('canvas');
  private readonly context = this.canvas.getContext('2d', {
    willReadFrequently: true,
  }) as CanvasRenderingContext2D;
  /** The camera's view, fading with the distance from the origin. */
  private beam: CanvasGradient | string = '';
  private image = new ImageData(1, 1);
  private pixels = new Uint32Array(1);
  private depths = new Float32Array(1);
  private drawnAt = 0;

  // The current view: half the canvas width, the world position at the center, the camera's horizontal direction, and
  // the distance to the rim in metres.
  private center = 0;
  private x = 0;
  private z = 0;
  private forwardX = 0;
  private forwardZ = -1;
  private reach = 0;

  constructor(private readonly coverage: Coverage) {
    Object.assign(this.canvas.style, { display: 'block', width: '100%', height: '100%' });
  }

  /** Attaches the map to an element. Returns a detach function. */
  show(host: HTMLElement): () => void {
    const size = Math.max(1, Math.round(host.clientWidth * Math.min(MAX_PIXEL_RATIO, devicePixelRatio || 1)));
    this.canvas.width = size;
    this.canvas.height = size;
    this.center = size / 2;
    this.beam = this.context.createRadialGradient(0, 0, 0, 0, 0, this.center * BEAM_LENGTH);
    this.beam.addColorStop(0.1, 'rgba(255, 255, 255, 0.7)');
    this.beam.addColorStop(1, 'rgba(255, 255, 255, 0)');
    this.image = this.context.createImageData(size, size);
    this.pixels = new Uint32Array(this.image.data.buffer);
    this.depths = new Float32Array(size * size);
    this.drawnAt = 0;
    this.reach = 0;
    host.append(this.canvas);
    return () => this.canvas.remove();
  }

  /** `time` in milliseconds. */
  draw(time: number, camera: PerspectiveCamera): void {
    if (!this.canvas.isConnected || time - this.drawnAt < FRAME_INTERVAL_MS) return;
    this.drawnAt = time;
    const { position, matrixWorld, projectionMatrix } = camera;
    const backX = matrixWorld.elements[8] as number;
    const backZ = matrixWorld.elements[10] as number;
    const length = Math.hypot(backX, backZ);
    if (length > 0.1) {
      this.forwardX = -backX / length;
      this.forwardZ = -backZ / length;
    }
    this.fit(position.x, position.z);
    this.drawSurfaces(position.y - EYE_HEIGHT);
    this.drawPath(position.x, position.z);
    this.drawCamera(position.x, position.z, Math.atan(1 / (projectionMatrix.elements[0] as number)));
    this.drawRing();
  }

  /** Keeps the known surfaces and the camera in view. */
  private fit(cameraX: number, cameraZ: number): void {
    const { surfaceCount, sumX, sumZ, sumSquares } = this.coverage;
    let x = cameraX;
    let z = cameraZ;
    let reach = MIN_REACH;
    if (surfaceCount) {
      const meanX = sumX / surfaceCount;
      const meanZ = sumZ / surfaceCount;
      const deviation = Math.sqrt(Math.max(0, sumSquares / surfaceCount - meanX ** 2 - meanZ ** 2));
      reach = Math.min(MAX_REACH, Math.max(MIN_REACH, 1.4 * deviation));
      const share = Math.min(1, (0.6 * reach) / Math.hypot(meanX - cameraX, meanZ - cameraZ));
      x += (meanX - cameraX) * share;
      z += (meanZ - cameraZ) * share;
    }
    const ease = this.reach ? EASE : 1;
    this.x += (x - this.x) * ease;
    this.z += (z - this.z) * ease;
    this.reach += (reach - this.reach) * ease;
  }

  /** Canvas pixels per metre. */
  private get scale(): number {
    return (this.center * 0.8) / this.reach;
  }

  /** The canvas column of a point on the floor. */
  private columnOf(x: number, z: number): number {
    return this.center + ((z - this.z) * this.forwardX - (x - this.x) * this.forwardZ) * this.scale;
  }

  private rowOf(x: number, z: number): number {
    return this.center - ((x - this.x) * this.forwardX + (z - this.z) * this.forwardZ) * SIN * this.scale;
  }

  private drawSurfaces(floor: number): void {
    const { pixels, depths, center, scale, forwardX, forwardZ } = this;
    const { surfaceCount, points, normals, cells, levels } = this.coverage;
    const size = center * 2;
    const radius = center * 0.84;
    // Large enough to leave no gaps at any angle.
    const dot = Math.ceil(scale * CELL_SIZE * 1.3);
    pixels.fill(0);
    depths.fill(Number.NEGATIVE_INFINITY);
    for (let i = 0, at = 0; i < surfaceCount; i++, at += 3) {
      const normalX = normals[at] as number;
      const normalY = normals[at + 1] as number;
      const normalZ = normals[at + 2] as number;
      const normalAhead = normalX * forwardX + normalZ * forwardZ;
      // Leave out what faces away, so that the map is open towards its viewer like a doll's house.
      if (SIN * normalY - COS * normalAhead < 0.05) continue;
      const x = (points[at] as number) - this.x;
      const y = (points[at + 1] as number) - floor;
      const z = (points[at + 2] as number) - this.z;
      const ahead = x * forwardX + z * forwardZ;
      const column = (z * forwardX - x * forwardZ) * scale;
      const row = -(ahead * SIN + y * COS) * scale;
      if (Math.hypot(column, row) > radius) continue;

      const depth = y * SIN - ahead * COS;
      const normalRight = normalZ * forwardX - normalX * forwardZ;
      // Lit from above, a little from the left.
      const light = 0.62 + 0.38 * Math.max(0, 0.8 * normalY - 0.5 * normalRight - 0.2 * normalAhead);
      const color = mixColor((levels[cells[i] as number] as number) / 255, light);
      const corner = Math.round(center + row - dot / 2) * size + Math.round(center + column - dot / 2);
      for (let start = corner; start < corner + dot * size; start += size) {
        for (let pixel = start; pixel < start + dot; pixel++) {
          if (depth < (depths[pixel] as number)) continue;
          depths[pixel] = depth;
          pixels[pixel] = color;
        }
      }
    }
    this.context.putImageData(this.image, 0, 0);
  }

  private drawPath(cameraX: number, cameraZ: number): void {
    const { context, center } = this;
    const { path, stepCount } = this.coverage;
    const capacity = path.length / 2;
    context.beginPath();
    context.moveTo(this.columnOf(cameraX, cameraZ), this.rowOf(cameraX, cameraZ));
    for (let step = stepCount - 1; step >= Math.max(0, stepCount - capacity); step--) {
      const at = (step % capacity) * 2;
      const [x, z] = [path[at] as number, path[at + 1] as number];
      const [column, row] = [this.columnOf(x, z), this.rowOf(x, z)];
      if (Math.hypot(column - center, row - center) > center * 0.84) break;
      context.lineTo(column, row);
    }
    context.strokeStyle = COLORS.path;
    context.lineWidth = center * 0.04;
    context.lineJoin = 'round';
    context.lineCap = 'round';
    context.stroke();
  }

  private drawCamera(x: number, z: number, halfView: number): void {
    const { context, center } = this;
    context.setTransform(1, 0, 0, 1, this.columnOf(x, z), this.rowOf(x, z));
    context.beginPath();
    context.moveTo(0, 0);
    context.arc(0, 0, center * BEAM_LENGTH, -Math.PI / 2 - halfView, -Math.PI / 2 + halfView);
    context.fillStyle = this.beam;
    context.fill();
    context.beginPath();
    context.arc(0, 0, center * 0.075, 0, 2 * Math.PI);
    context.fillStyle = COLORS.camera;
    context.fill();
    context.resetTransform();
  }

  private drawRing(): void {
    const { context, center, coverage } = this;
    const radius = center * 0.91;
    const perDirection = (2 * Math.PI) / DIRECTIONS;
    const yaw = Math.atan2(-this.forwardX, -this.forwardZ);
    context.lineWidth = center * 0.075;
    context.lineCap = 'butt';
    context.strokeStyle = COLORS.ring;
    context.beginPath();
    context.arc(center, center, radius, 0, 2 * Math.PI);
    context.stroke();
    context.strokeStyle = coverage.isFullTurn ? COLORS.complete : COLORS.seen;
    context.beginPath();
    for (let i = 0; i < DIRECTIONS; i++) {
      if (!coverage.directions[i]) continue;
      // Angles grow counterclockwise in the world and clockwise on the canvas.
      const start = yaw - Math.PI / 2 - (i + 1) * perDirection;
      context.moveTo(center + radius * Math.cos(start), center + radius * Math.sin(start));
      context.arc(center, center, radius, start, start + perDirection);
    }
    context.stroke();
  }
}

/** The little-endian pixel of a surface. `level` is its coverage, from 0 to 1. */
function mixColor(level: number, light: number): number {
  return (
    (mix(3, level) << 24) |
    ((mix(2, level) * light) << 16) |
    ((mix(1, level) * light) << 8) |
    (mix(0, level) * light)
  );
}

const mix = (channel: 0 | 1 | 2 | 3, level: number) =>
  MISSING[channel] + (COVERED[channel] - MISSING[channel]) * level;
