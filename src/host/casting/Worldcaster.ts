import { type ARService, Camera, HardwareInputs, type InputEmitter, type ScreenPoint } from '#/runtime';
import { WorldcastHit } from './WorldcastHit';

/** Queries AR tracking for the real surface under a screen point. */
export class Worldcaster {
  private camera: Camera | null = null;
  private readonly point: ScreenPoint = { x: 0, y: 0 };

  constructor(
    private inputEmitter: InputEmitter | null,
    private ar: ARService | null,
  ) {
    inputEmitter?.on(HardwareInputs.VIEWPORT_UPDATED, this.onViewportUpdated);
  }

  /** `flags` is a combination of `WorldcastFlags`. The callback runs asynchronously, with the camera at that time. */
  cast(point: ScreenPoint, flags: number, callback: (hits: WorldcastHit[]) => void): void {
    this.point.x = point.x;
    this.point.y = point.y;
    this.ar?.worldcast(this.point, flags, (results) => {
      const camera = this.camera ?? new Camera();
      callback(results.map((result) => new WorldcastHit(result, camera)));
    });
  }

  /** Disposes of the caster. */
  removeInputHandlers(): void {
    this.inputEmitter?.remove(HardwareInputs.VIEWPORT_UPDATED, this.onViewportUpdated);
    this.inputEmitter = null;
    this.ar = null;
    this.camera = null;
  }

  private readonly onViewportUpdated = (camera: Camera): void => {
    this.camera = camera;
  };
}
