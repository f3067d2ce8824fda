import type { Box3, Quaternion, Ray, Vector3 } from 'three';
import type { AssetLib } from '../assets/AssetLib';
import type { Scene } from '../scene/Scene';
import type { EntityID } from '../scene/types';

/** Normalized device coordinates: -1 to 1, y up, (0, 0) at the center of the view. */
export interface ScreenPoint {
  x: number;
  y: number;
}

export interface ViewCastHit {
  id: EntityID;
  point: Vector3;
  normal?: Vector3 | null;
}

/** Per-frame data passed to the view. */
export interface ViewUpdateInfo {
  /** The room name. */
  name: string;
  assetLib?: AssetLib | null;
  scene?: Scene | null;
}

/** Controls for a view's own camera. */
interface CameraControls {
  focusOnObject(object: unknown): void;
  moveDestinationTargetBy(offset: Vector3): void;
  getPosition(out: Vector3): Vector3;
  getQuaternion(out: Quaternion): Quaternion;
  setPosition(position: Vector3): void;
  setQuaternion(quaternion: Quaternion): void;
}

/** Renders the scenes of layers. */
export interface ViewInterface extends CameraControls {
  getPlatformCapabilities(): object;
  createScene(roomName: string, globalCoordinateSystem: string, localCoordinateSystem: string): void;
  deleteScene(roomName: string): void;
  hideScene(roomName: string): void;
  showScene(roomName: string): void;
  /** Reads the deltas synchronously. Resolves once the update is on screen. */
  updateView(frameTimeMs: number, info: ViewUpdateInfo): Promise<unknown>;
  requestAnimationFrame(callback: (time: number) => void): number;
  cancelAnimationFrame(handle: number): void;
  setCursor(cursor: string): void;
  viewcast(point: ScreenPoint, params?: unknown): ViewCastHit[];
  viewcastWithRay(ray: Ray): ViewCastHit[];
}

/** A view with its own raycasting and camera controls, which `ViewUtils` delegates to. */
export interface ViewWithControls extends Pick<ViewInterface, 'setCursor' | 'viewcast' | 'viewcastWithRay'> {
  getBounds?(id: EntityID): Box3;
  readonly _controls: CameraControls & {
    setEnabled(isEnabled: boolean): void;
    isEnabled(): boolean;
    getFloor?(): number;
  };
}
