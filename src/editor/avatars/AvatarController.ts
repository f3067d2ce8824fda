/*
 * Creates a synchronized avatar entity for the local user and moves it with every viewport update.
 * The avatar is tied to its user only by a name that contains the actor number, by which the other
 * devices remove it when that user leaves. `mount` must come before `enableAvatar`, because
 * creation needs the scene and the actor number. The latest camera is remembered, so an avatar
 * enabled later can be placed at once.
 */
import { assetUrl } from '#/core/config/assetUrl';
import {
  type ActionHandler,
  type ActorNumber,
  allowVisitorModels,
  type Camera,
  CameraComponent,
  type Entity,
  GLTFModelComponent,
  HardwareInputs,
  type LocalLayerSimulator,
  type NimbrelAPI,
  nonNull,
  PersistenceType,
  Quaternion,
  RoomActions,
  Transform,
  TransformComponent,
  Vector3,
  ViewModes,
} from '#/runtime';
import { composerLog } from '../composerLog';
import { AvatarComponent } from './AvatarComponent';
import { TransformSmoothingComponent } from './TransformSmoothingComponent';

/** Models face +Z, while cameras and controllers look along -Z. */
export const HALF_TURN = new Quaternion().setFromAxisAngle(new Vector3(0, 1, 0), Math.PI);

const DEFAULT_MODEL = 'v2/avatars/phone/Avatar.gltf';
const REMOTE_MODEL = 'v2/avatars/remote/Avatar.gltf';
allowVisitorModels(assetUrl, [DEFAULT_MODEL, REMOTE_MODEL]);

/**
 * Scratch objects, refilled on each `followCamera` call to avoid allocations. Their values mean
 * nothing between calls.
 */
const pose = new Transform();
const forward = new Vector3();

const avatarName = (actor: ActorNumber) => `avatar_${actor}`;

const removeAvatarOf: ActionHandler<ActorNumber> = (scene, _constants, _info, actor) => {
  composerLog.debug(`Player force quit! (Actor ${actor})`);
  scene.forEachWithComponent(AvatarComponent, (entity) => {
    if (entity.name() === avatarName(actor)) entity.remove();
  });
};

/** Shows this user to the room as a model that follows the camera. */
export class AvatarController {
  private layer: { api: NimbrelAPI; simulator: LocalLayerSimulator } | null = null;
  private avatar: Entity | null = null;
  private camera: Camera | null = null;
  private stopWatching: (() => void) | undefined;
  /**
   * Along the view direction, in metres. Negative keeps the avatar behind the camera, out of the local user's view.
   */
  private offset = -0.1;

  constructor(private uri = assetUrl(DEFAULT_MODEL)) {}

  mount(api: NimbrelAPI, simulator: LocalLayerSimulator): void {
    this.layer = { api, simulator };
    // The remote view replaces whatever model the constructor was given.
    if (api.viewMode() === ViewModes.REMOTE) this.uri = assetUrl(REMOTE_MODEL);
    simulator.on(RoomActions.ACTOR_LEFT, removeAvatarOf);
    api.inputEmitter.on(HardwareInputs.VIEWPORT_UPDATED, this.followCamera);
    this.stopWatching = simulator.synchronizer()?.onStatusChange(() => {
      // After a return to the room this device has another number, by which the others remove its avatar.
      if (!this.avatar || this.avatar.name() === avatarName(simulator.myActorNumber())) return;
      // Creating the avatar again gives it a name with the new actor number; `enableAvatar(true)`
      // alone would do nothing while one exists.
      this.enableAvatar(false);
      this.enableAvatar(true);
    });
  }

  unmount(): void {
    this.stopWatching?.();
    this.enableAvatar(false);
    this.layer?.api.inputEmitter.remove(HardwareInputs.VIEWPORT_UPDATED, this.followCamera);
  }

  /**
   * Repeated calls with the same value have no effect, so callers need not track the state.
   */
  readonly enableAvatar = (enabled: boolean): void => {
    if (enabled && !this.avatar) {
      this.avatar = this.createAvatar();
      composerLog.debug(`Player joined! ${this.avatar.name()}`);
      // Places the new avatar now instead of leaving it at its initial transform until the next
      // viewport update.
      if (this.camera) this.followCamera(this.camera);
    } else if (!enabled && this.avatar) {
      this.avatar.tryRemove();
      composerLog.debug(`Player left! ${this.avatar.name()}`);
      this.avatar = null;
    }
  };

  /**
   * Keeps the model for avatars created later and updates a current one in place. Both components
   * carry the URI and must agree.
   */
  setAvatar(uri: string): void {
    this.uri = uri;
    this.avatar?.tryGet(AvatarComponent)?.setState({ uri });
    this.avatar?.tryGet(GLTFModelComponent)?.setState({ uri });
  }

  setAvatarOffset(offset: number): void {
    this.offset = offset;
  }

  private createAvatar(): Entity {
    const { api, simulator } = nonNull(this.layer);
    const scene = simulator.getScene();
    // The parent is the entity of this device's local coordinate system, so the poses that
    // `followCamera` writes are relative to it.
    const parent = scene.getEntityIDForCoordinateSystem(api.ar.localCoordinateSystem());
    return scene
      .createEntity({ name: avatarName(simulator.myActorNumber()), persistence: PersistenceType.Actor })
      .attachSynced(new TransformComponent({ parent }))
      .attachSynced(AvatarComponent.create(this.uri))
      .attachSynced(new GLTFModelComponent({ uri: this.uri }))
      .attachSynced(new TransformSmoothingComponent())
      .attachSynced(new CameraComponent());
  }

  private readonly followCamera = (camera: Camera): void => {
    this.camera = camera;
    // An editor in the room may have deleted the avatar.
    const transform = this.avatar?.tryGet(TransformComponent);
    if (!transform) return;
    camera.getTransform(pose);
    // For a camera at z = 5 looking along -Z, the offset of -0.1 gives 5 + (-1 * -0.1) = 5.1, just
    // behind it.
    transform.setPosition(pose.position.addScaledVector(camera.getForward(forward), this.offset));
    // Multiplying on the right turns the model about the camera's own up axis, so its +Z face
    // points where the camera looks.
    transform.setOrientation(pose.quaternion.multiply(HALF_TURN));
  };
}
