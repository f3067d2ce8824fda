import { type ARService, Camera, HardwareInputs, type InputEmitter, type ScreenPoint } from '#/runtime';
import { WorldcastHit } from './WorldcastHit';

/** Asks the AR tracking what real surface lies under a point of the screen. */
export class Worldcaster {
  private camera: Camera | null = null;
  private readonly point: ScreenPoint = { x: 0, y: 0 };

  constructor(
    private inputEmitter: InputEmitter | null,
    private ar: ARService | null,
  ) {
    inputEmitter?.on(HardwareInputs.VIEWPORT_UPDATED, this.onViewportUpdated);
  }

  /** `flags` are some of `WorldcastFlags`. The answer comes later, with the camera as it is then. */
  cast(point: ScreenPoint, flags: number, callback: (hits: WorldcastHit[]) => void): void {
    this.point.x = point.x;
    this.point.y = point.y;
    this.ar?.worldcast(this.point, flags, (results) => {
      const camera = this.camera ?? new Camera();
      callback(results.map((result) => new WorldcastHit(result, camera)));
    });
  }

  /** Ends the caster. */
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
