import type { PointCloud } from '#/renderer/PointCloud';
import type { ArEvents, CameraFrame } from '../types';
import type { ArRenderer } from './ArRenderer';
import type { DeviceCamera } from './DeviceCamera';
import { FeatureScan } from './FeatureScan';
import type { Place } from './Place';
import { TrackingWatch } from './TrackingWatch';
import { Walker } from './Walker';

export type Emit = <K extends keyof ArEvents>(event: K, payload?: ArEvents[K]) => void;

const LONGEST_STEP = 0.1;

/** One AR session: camera movement and surface detection. */
export class ArRun {
  /** Seconds since the start. */
  time = 0;
  eye: DeviceCamera | undefined;
  hasFailed = false;
  place: Place | undefined;
  private readonly walker: Walker;
  private readonly watch = new TrackingWatch();
  private readonly scan: FeatureScan;
  private readonly frame: CameraFrame;

  constructor(
    private readonly picture: ArRenderer,
    cloud: PointCloud,
    private readonly emit: Emit,
  ) {
    const { camera } = picture.stage;
    this.walker = new Walker(
      (event) => picture.isFree(event),
      () => picture.hint.learn(),
    );
    this.scan = new FeatureScan(cloud, ({ anchor }) => emit('DID_ADD_ANCHORS', { anchors: [anchor] }));
    this.frame = {
      worldTransform: camera.matrixWorld.elements,
      projection: camera.projectionMatrix.elements,
      time: 0,
    };
  }

  /** Ambient brightness; 1 is a lit room. */
  get brightness(): number {
    return this.eye ? 0.4 + 1.2 * this.eye.brightness() : 1;
  }

  openEye(eye: DeviceCamera): void {
    this.eye = eye;
    eye.onEnd(() => this.fail('The camera was switched off.'));
  }

  /** Stops the session's events and reports an error. */
  fail(message: string): void {
    this.hasFailed = true;
    this.emit('DID_FAIL_WITH_ERROR', { message });
  }

  closeEye(): void {
    this.eye?.close();
    this.eye = undefined;
  }

  enter(place: Place): void {
    this.place = place;
    this.scan.reset();
    // With a real camera there is no walking: the view only rotates with the device.
    this.walker.enter(this.eye ? undefined : place.surfaces, place.start.position, place.start.target);
  }

  /** `delta` in seconds. */
  update(delta: number): void {
    // Emit nothing until the place has loaded.
    if (this.hasFailed || !this.place) return;
    const { camera } = this.picture.stage;
    const step = Math.min(delta, LONGEST_STEP);
    this.time += delta;
    this.frame.time = this.time;
    this.walker.update(step, camera);
    this.eye?.look(this.time);
    this.scan.update(step, this.time, camera, this.place, this.eye);
    const tracking = this.watch.update(delta, this.time, camera, this.scan.visibility);
    if (tracking) this.emit('CAMERA_DID_CHANGE_TRACKING_STATE', tracking);
    this.emit('DID_UPDATE_FRAME', this.frame);
  }

  dispose(): void {
    this.closeEye();
    this.walker.dispose();
    this.scan.reset();
  }
}
