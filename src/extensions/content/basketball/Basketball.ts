import { assetUrl } from '#/core/config/assetUrl';
import { TransformSmoothingComponent } from '#/editor/avatars/TransformSmoothingComponent';
import type { ExtensionAPI } from '#/editor/contract/ExtensionAPI';
import { ManipulationExcluderComponent } from '#/editor/contract/ManipulationExcluderComponent';
import { setVisible } from '#/editor/setVisible';
import {
  allowVisitorModels,
  type Camera,
  type Entity,
  type EntityID,
  GLTFModelComponent,
  HardwareInputs,
  LifecycleInputs,
  Matrix4,
  PersistenceType,
  Quaternion,
  Transform,
  TransformComponent,
  Vector3,
  VisibleComponent,
} from '#/runtime';
import { BodyTypes, CannonComponent, KineticComponent, Sphere, Vec3 } from '../physics';
import { BasketballComponent } from './components';
import { BALL_GROUP, BALL_PHYSICS_MATERIAL, BasketballAssets, HOOP_GROUP } from './constants';

/** The scale of the model, whose diameter is 1. The body's radius is half of it. @public */
export const BALL_RADIUS = 0.13;
/** Where a ball starts, relative to the camera, in metres. */
const LAUNCH_OFFSET = { up: 0.05, forward: 0.25 };
/** Multiplies the direction of a shot, axis by axis. */
const IMPULSE = new Vector3(4.5, 7.25, 4.5);
const NO_ROTATION = new Quaternion();
allowVisitorModels(assetUrl, [BasketballAssets.ballModel]);

const point = new Vector3();
const axis = new Vector3();
const toFrame = new Matrix4();
const matrix = new Matrix4();

/** A ball that is synchronized across the room. Only the device that owns it simulates it. */
export class Basketball {
  private readonly entity: Entity;
  /** The coordinate system of this device. It gets another id when a visitor returns to the room. */
  private readonly homeParent: () => EntityID | null;
  private state: 'Dead' | 'Alive' = 'Dead';
  private isShotPending = false;
  private readonly direction = new Vector3();
  /** The parent of the hoop, in whose frame the ball flies. Null for the scene's own frame. */
  private frame: Entity | null = null;
  private camera: Camera;

  constructor({ scene, ar, inputEmitter, initialCamera }: ExtensionAPI) {
    this.camera = initialCamera;
    this.homeParent = () => scene.getEntityIDForCoordinateSystem(ar.localCoordinateSystem());
    const transform = Transform.fromUniformScale(BALL_RADIUS);
    this.entity = scene
      .createEntity({ name: 'Basketball', persistence: PersistenceType.Actor })
      .attachSynced(new TransformComponent({ transform, parent: this.homeParent() }))
      .attachSynced(new GLTFModelComponent({ uri: assetUrl(BasketballAssets.ballModel) }))
      .attachSynced(new VisibleComponent({ visible: false }))
      .attachSynced(new BasketballComponent())
      .attachSynced(new TransformSmoothingComponent())
      // Otherwise another editor could select and delete a ball that its pool still uses.
      .attachSynced(new ManipulationExcluderComponent());
    inputEmitter.on(HardwareInputs.VIEWPORT_UPDATED, (camera) => {
      this.camera = camera;
    });
    inputEmitter.on(LifecycleInputs.UPDATE, () => {
      if (this.isShotPending) this.launch();
    });
  }

  getEntity(): Entity {
    return this.entity;
  }

  setVisible(visible: boolean): void {
    setVisible(this.entity, visible);
  }

  /** Launches the ball from the camera in the next update. Ignored while it flies. */
  shootBall(direction: Vector3, parent: Entity | null): void {
    if (this.state !== 'Dead') return;
    this.state = 'Alive';
    this.isShotPending = true;
    this.direction.copy(direction);
    this.frame = parent;
  }

  /** Whether the entity in whose frame the ball was shot has left the scene. */
  hasLostFrame(): boolean {
    return this.frame?.tryGetScene() === null;
  }

  /** Ends the flight. */
  killBall(): void {
    if (this.state !== 'Alive') return;
    this.state = 'Dead';
    this.isShotPending = false;
    this.entity.tryDetach(CannonComponent);
    this.entity.tryDetach(KineticComponent);
    this.entity.transform().setParentID(this.homeParent());
    this.entity.transform().setOrientation(NO_ROTATION);
  }

  private launch(): void {
    this.isShotPending = false;
    const { camera, frame } = this;
    const transform = this.entity.transform();
    const home = transform.getParent();
    if (!home) return;

    camera
      .getPosition(point)
      .addScaledVector(camera.getUp(axis), LAUNCH_OFFSET.up)
      .addScaledVector(camera.getForward(axis), LAUNCH_OFFSET.forward);
    transform.setPosition(point);

    home.getMatrix(toFrame);
    if (frame) toFrame.premultiply(frame.transform().getMatrix(matrix).invert());
    transform.setParentID(frame?.id() ?? null);
    transform.setMatrix(transform.getMatrix(matrix).premultiply(toFrame));

    const cannon = this.attachPhysics();
    cannon.syncToCannon();
    const { x, y, z } = this.direction.transformDirection(toFrame).multiply(IMPULSE);
    // The engine's default point is the body's centre, so the ball gets no spin.
    cannon.body.applyImpulse(new Vec3(x, y, z));
    // Joining the world copies a changed `KineticComponent` into the body, so it must hold the new velocity.
    cannon.syncFromCannon();
  }

  private attachPhysics(): CannonComponent {
    const cannon = new CannonComponent({
      mass: 1,
      type: BodyTypes.Dynamic,
      shape: new Sphere(BALL_RADIUS / 2),
      materialName: BALL_PHYSICS_MATERIAL,
      collisionFilterGroup: BALL_GROUP,
      collisionFilterMask: HOOP_GROUP | BALL_GROUP,
    });
    for (const component of [new KineticComponent(), cannon]) {
      // A persisted component would be sent to every device that joins, which would then simulate the ball too.
      component.setPersisted(false);
      this.entity.attach(component);
    }
    return cannon;
  }
}
