import { lookInDirection } from '#/host/manipulation/rotations';
import { type Entity, Quaternion, type Scene, Transform, TransformComponent, Vector3 } from '#/runtime';
import { NotesConstants } from '../NotesConstants';
import { BillboardComponent } from './BillboardComponent';

const { GRAY_NOTE_SCALE_MULTIPLIER, WHITE_NOTE_SCALE_MULTIPLIER } = NotesConstants;

/** Sizes and turns the scene's billboards. With a still camera it leaves the scene unchanged. */
export class BillboardEntityManager {
  private readonly camera: Entity;
  private readonly cameraPose = new Transform();
  private readonly forward = new Vector3();
  /** The camera's facing without its roll, shared by all billboards. */
  private readonly facing = new Quaternion();
  private readonly scratch = new Vector3();

  constructor(private readonly scene: Scene) {
    this.camera = scene.getMainCamera();
  }

  update(): void {
    this.readCamera();
    this.scene.forEachWithComponent(BillboardComponent, this.apply);
  }

  applyBillboard(entity: Entity): void {
    this.readCamera();
    this.apply(entity, entity.get(BillboardComponent));
  }

  /** The world pose: in AR the camera is a child of the device's coordinate system, and markers are not. */
  private readCamera(): void {
    this.camera.transform().getWorldTransform(this.cameraPose).getForward(this.forward);
    lookInDirection(this.forward, this.facing);
  }

  private readonly apply = (entity: Entity, billboard: BillboardComponent): void => {
    const transform = entity.tryGet(TransformComponent);
    if (!transform) return;
    const depth = transform.getPosition(this.scratch).sub(this.cameraPose.position).dot(this.forward);
    if (!(depth > 0)) return;
    const { scaleAtOneMeterAway, minScale, maxScale, isGrayedOutScale } = billboard.state();
    const scale = Math.max(Math.min(depth * scaleAtOneMeterAway, maxScale), minScale);
    const multiplier = isGrayedOutScale ? GRAY_NOTE_SCALE_MULTIPLIER : WHITE_NOTE_SCALE_MULTIPLIER;
    transform.setScale(this.scratch.setScalar(scale * multiplier));
    transform.setOrientation(this.facing);
  };
}
