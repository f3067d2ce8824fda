import { type Camera, Vector3 } from '#/runtime';

export interface CaptureTip {
  /** The flag of a tip that was shown. */
  key: string;
  text: string;
  /** How much of it the user has done since it was shown; 1 is all. */
  progress(movement: Movement): number;
}

const TIPS: readonly CaptureTip[] = [
  { key: 'spacelog.turnTip.v1', text: 'Turn slowly to the side', progress: ({ turned }) => turned / 0.9 },
  { key: 'spacelog.stepTip.v1', text: 'Now take a step to the side', progress: ({ moved }) => moved / 0.6 },
];
const MAP_TIP: CaptureTip = {
  key: 'spacelog.mapTip.v1',
  text: 'Turn to the grey on the map',
  progress: ({ turned }) => turned / 1.2,
};

/** Tips for the first recording, in order. Each is something to do, and ends when it is done. */
export const captureTips = (hasMinimap: boolean) => (hasMinimap ? [...TIPS, MAP_TIP] : TIPS);

/** How far the camera is from where it was at first. */
export class Movement {
  /** Horizontally, in radians. */
  turned = 0;
  /** In metres. */
  moved = 0;
  private start: { position: Vector3; forward: Vector3 } | undefined;
  private readonly position = new Vector3();
  private readonly forward = new Vector3();

  update(camera: Camera): this {
    camera.getPosition(this.position);
    camera.getForward(this.forward).setY(0);
    this.start ??= { position: this.position.clone(), forward: this.forward.clone() };
    this.turned = this.forward.angleTo(this.start.forward);
    this.moved = this.position.distanceTo(this.start.position);
    return this;
  }
}
