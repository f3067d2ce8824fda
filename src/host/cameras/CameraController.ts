import { Quaternion, Vector3 } from '#/runtime';
import type { CameraImplementation } from './CameraImplementation';
import type { CameraIterator } from './CameraIterator';

const MODES = ['Default', 'Cam: Loose', 'Cam: Tight'] as const;

const FOLLOW_DISTANCE = 3;
/** Behind a target and above it. */
const BACK_OFFSET = new Vector3(0, 0.5, 1).setLength(FOLLOW_DISTANCE);
// The fraction of the remaining distance covered per frame.
const FOLLOW_LERP_FACTOR = 0.03;
const SMOOTHING_LERP_FACTOR = 0.01;

const scratchPosition = new Vector3();
const scratchTarget = new Vector3();
const scratchQuaternion = new Quaternion();

/** Shows the view of a chosen camera, or follows it from behind. */
export class CameraController {
  private currentCamera: CameraImplementation;
  private readonly thirdPersonCamera: CameraImplementation;
  private readonly lerpCamera: CameraImplementation;
  private modeIndex = 0;
  /** True until the following camera has been positioned. */
  private isInit = true;

  constructor(private readonly iterator: CameraIterator) {
    this.thirdPersonCamera = iterator.createCamera('ThirdPerson', true);
    this.lerpCamera = iterator.createCamera('Lerp', true);
    this.currentCamera = iterator.getDefaultCamera();
    this.lerpCamera.copy(this.currentCamera);
    iterator.setCurrentCamera(this.lerpCamera);
    iterator.addAnimationListener(this.onAnimationTick);
  }

  currentCameraName(): string {
    return this.currentCamera.getName();
  }

  cameraModeName(): string {
    return MODES[this.modeIndex] as string;
  }

  setMainCameraToNext(): void {
    this.setMainCamera(this.iterator.getNextCamera(this.currentCamera));
  }

  setMainCameraToPrevious(): void {
    this.setMainCamera(this.iterator.getPreviousCamera(this.currentCamera));
  }

  toggleThirdPersonMode(): void {
    this.modeIndex = (this.modeIndex + 1) % MODES.length;
    this.isInit = true;
  }

  /** Keeps the current camera if none is given. */
  private setMainCamera(camera: CameraImplementation | null): void {
    this.currentCamera = camera ?? this.currentCamera;
    this.isInit = true;
  }

  private readonly onAnimationTick = (): void => {
    const target = this.currentCamera;
    const mode = target === this.iterator.getDefaultCamera() ? 'Default' : MODES[this.modeIndex];
    if (mode === 'Cam: Loose') this.followLoosely(target);
    else if (mode === 'Cam: Tight') this.followTightly(target);
    else this.lerpCamera.copy(target);
  };

  private followLoosely(target: CameraImplementation): void {
    if (this.isInit) this.placeBehind(target);
    this.isInit = false;
    if (this.thirdPersonCamera.distanceTo(target) > FOLLOW_DISTANCE) {
      this.thirdPersonCamera.lerp(target, FOLLOW_LERP_FACTOR);
    }
    this.lerpCamera.lerp(this.thirdPersonCamera, SMOOTHING_LERP_FACTOR);
  }

  private followTightly(target: CameraImplementation): void {
    this.placeBehind(target);
    this.lerpCamera.copy(this.thirdPersonCamera);
  }

  private placeBehind(target: CameraImplementation): void {
    target.getPosition(scratchTarget);
    scratchPosition.copy(BACK_OFFSET).applyQuaternion(target.getQuaternion(scratchQuaternion));
    this.thirdPersonCamera.setPosition(scratchPosition.add(scratchTarget));
    this.thirdPersonCamera.lookAt(scratchTarget);
  }
}
