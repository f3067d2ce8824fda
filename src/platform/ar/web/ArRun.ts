import type { PointCloud } from '#/renderer/PointCloud';
import type { ArEvents, CameraFrame } from '../types';
import type { ArRenderer } from './ArRenderer';
import type { Coverage } from './Coverage';
import type { DeviceCamera } from './DeviceCamera';
import { FeatureScan } from './FeatureScan';
import type { Place } from './Place';
import { TrackingMonitor } from './TrackingMonitor';
import { WalkControls } from './WalkControls';

export type Emit = <K extends keyof ArEvents>(event: K, payload?: ArEvents[K]) => void;

const MAX_DELTA = 0.1;
const EXPLORING_RAYS_PER_SECOND = 600;

/** One AR session: camera movement and surface detection. */
export class ArRun {
  /** Seconds since the start. */
  time = 0;
  deviceCamera: DeviceCamera | undefined;
  hasFailed = false;
  /** Another app has the camera for a while. */
  isMuted = false;
  place: Place | undefined;
  private readonly controls: WalkControls;
  private readonly trackingMonitor = new TrackingMonitor();
  private readonly scan: FeatureScan;
  private readonly frame: CameraFrame;
  private isBlurred = false;

  constructor(
    private readonly renderer: ArRenderer,
    cloud: PointCloud,
    private readonly emit: Emit,
  ) {
    const { camera } = renderer.stage;
    this.controls = new WalkControls(
      (event) => renderer.isCameraGesture(event),
      () => renderer.hint.dismiss(),
      (event) => renderer.isOverObject(event),
      () => renderer.isAiming(),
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
    return this.deviceCamera ? 0.4 + 1.2 * this.deviceCamera.brightness() : 1;
  }

  attachCamera(deviceCamera: DeviceCamera): void {
    this.deviceCamera = deviceCamera;
    deviceCamera.onEnd(() => this.fail('The camera was switched off.'));
    deviceCamera.onMute((isMuted) => {
      this.isMuted = isMuted;
      this.reportInterruption();
    });
  }

  reportInterruption(): void {
    const isInterrupted = document.hidden || this.isMuted;
    this.emit(isInterrupted ? 'SESSION_WAS_INTERRUPTED' : 'SESSION_INTERRUPTION_ENDED');
  }

  /** Stops the session's events and reports an error. */
  fail(message: string): void {
    this.hasFailed = true;
    this.emit('DID_FAIL_WITH_ERROR', { message });
  }

  closeCamera(): void {
    this.deviceCamera?.close();
    this.deviceCamera = undefined;
  }

  enter(place: Place): void {
    this.place = place;
    this.scan.reset();
    // With a real camera there is no walking: the view only rotates with the device.
    this.controls.enter(
      this.deviceCamera ? undefined : place.surfaces,
      place.start.position,
      place.start.target,
    );
  }

  /** `delta` in seconds. `coverage` notes what the camera sees. */
  update(delta: number, coverage?: Coverage): void {
    // Emit nothing until the place has loaded.
    if (this.hasFailed || !this.place) return;
    const { camera } = this.renderer.stage;
    const step = Math.min(delta, MAX_DELTA);
    this.time += delta;
    this.frame.time = this.time;
    this.controls.update(step, camera);
    this.deviceCamera?.sample(this.time);
    // Blurred and black frames do not count.
    const covered = this.isBlurred || this.isMuted ? undefined : coverage;
    covered?.addPose(camera);
    // The browser has no depth for a real camera.
    const surfaces = this.deviceCamera ? undefined : covered;
    surfaces?.explore(camera.position, this.place.surfaces, step * EXPLORING_RAYS_PER_SECOND);
    this.scan.update(step, this.time, camera, this.place, this.deviceCamera, surfaces);
    const tracking = this.trackingMonitor.update(delta, this.time, camera, this.scan.visibility);
    if (tracking) {
      this.isBlurred = tracking.reason === 'excessiveMotion';
      this.emit('CAMERA_DID_CHANGE_TRACKING_STATE', tracking);
    }
    this.emit('DID_UPDATE_FRAME', this.frame);
  }

  dispose(): void {
    this.closeCamera();
    this.controls.dispose();
    this.scan.reset();
  }
}
