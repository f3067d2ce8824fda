import { Emitter } from '#/platform/events/Emitter';
import { CameraImplementation, type CameraOwner } from './CameraImplementation';

export type CameraListener = (camera: CameraImplementation) => void;
export type AnimationListener = (deltaTime: number) => void;

/** The camera stack of a view. The top camera is active. */
export class CameraIterator implements CameraOwner {
  /** Indexed by id. A released camera leaves a gap, so that ids are never reused. */
  readonly cameras: Array<CameraImplementation | null> = [];
  readonly cameraIndices = new Map<CameraImplementation, number>();
  readonly cameraStack: CameraImplementation[] = [];
  readonly defaultCamera = this.createCamera('Default');

  private readonly emitter = new Emitter<{
    transform: [camera: CameraImplementation];
    animation: [deltaTime: number];
  }>();

  constructor() {
    this.pushCamera(this.defaultCamera);
  }

  createCamera(name: string, unlisted = false): CameraImplementation {
    if (unlisted) return new CameraImplementation(name, -1, this);
    const camera = new CameraImplementation(name, this.cameras.length, this);
    this.cameras.push(camera);
    this.cameraIndices.set(camera, camera.id);
    return camera;
  }

  /** An active camera stays active. */
  releaseCamera(camera: CameraImplementation): void {
    if (this.cameraIndices.delete(camera)) this.cameras[camera.id] = null;
  }

  getCamera(id: number): CameraImplementation | null {
    return this.cameras[id] ?? null;
  }

  getDefaultCamera(): CameraImplementation {
    return this.defaultCamera;
  }

  pushCamera(camera: CameraImplementation): void {
    this.cameraStack.push(camera);
    this.notifyCameraChanged();
  }

  setCurrentCamera(camera: CameraImplementation): void {
    this.pushCamera(camera);
  }

  /** Popping the active camera passes its view to the camera below. */
  popCamera(camera: CameraImplementation): void {
    const { cameraStack } = this;
    if (!cameraStack.length) throw new Error('CameraIterator: no active camera');
    const index = cameraStack.lastIndexOf(camera);
    if (index < 0) throw new Error('CameraIterator: camera being removed is not active');
    const wasActive = index === cameraStack.length - 1;
    cameraStack.splice(index, 1);
    if (!wasActive) return;
    if (!cameraStack.length) cameraStack.push(this.defaultCamera);
    this.activeCamera().transitionFrom(camera);
    this.notifyCameraChanged();
  }

  /** A hook for subclasses. */
  notifyCameraChanged(): void {}

  getNextCamera(camera: CameraImplementation): CameraImplementation | null {
    return this.getNeighbour(camera, 1);
  }

  getPreviousCamera(camera: CameraImplementation): CameraImplementation | null {
    return this.getNeighbour(camera, -1);
  }

  forEach(visit: CameraListener): void {
    for (const camera of this.cameraIndices.keys()) visit(camera);
  }

  /** Notifies listeners of the active camera's transform. */
  update(_deltaTime: number): void {
    this.emitter.emit('transform', this.activeCamera());
  }

  animationTick(deltaTime: number): void {
    this.emitter.emit('animation', deltaTime);
  }

  addCameraTransformListener(listener: CameraListener): void {
    this.emitter.on('transform', listener);
    listener(this.activeCamera());
  }

  removeCameraTransformListener(listener: CameraListener): void {
    this.emitter.off('transform', listener);
  }

  addAnimationListener(listener: AnimationListener): void {
    this.emitter.on('animation', listener);
  }

  removeAnimationListener(listener: AnimationListener): void {
    this.emitter.off('animation', listener);
  }

  private activeCamera(): CameraImplementation {
    return this.cameraStack.at(-1) ?? this.defaultCamera;
  }

  /** Wraps around and skips gaps; returns the camera itself if it is the only one. */
  private getNeighbour({ id }: CameraImplementation, direction: 1 | -1): CameraImplementation | null {
    const count = this.cameras.length;
    for (let step = 1; id >= 0 && step <= count; step++) {
      const camera = this.cameras[(id + direction * step + count) % count];
      if (camera) return camera;
    }
    return null;
  }
}
