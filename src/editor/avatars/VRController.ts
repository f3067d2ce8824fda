/*
 * Reacts to VR events by switching the user's avatar to a VR model and by moving one entity per
 * hand with the controllers. The head is left to the `AvatarController`, which keeps following the
 * camera, while the hands are created here when first needed. Leaving VR removes the avatar but
 * only hides the hands, so they can be used again.
 */
import { assetUrl } from '#/core/config/assetUrl';
import {
  allowVisitorModels,
  type Entity,
  GLTFModelComponent,
  type InputEmitter,
  type Matrix4,
  nonNull,
  type Scene,
  TransformComponent,
  VisibleComponent,
  VREventInputs,
} from '#/runtime';
import { ListenerManager } from '../gestures/ListenerManager';
import { setVisible } from '../setVisible';
import { type AvatarController, HALF_TURN } from './AvatarController';

const HAND_MODEL = 'v2/VR/R_Controller/R_Controller.gltf';
const HAND_SCALE = 0.2;
const AVATAR_MODEL = 'v2/VR/VRAvatar_noControllers/AvatarVR_noControllers.gltf';
allowVisitorModels(assetUrl, [HAND_MODEL, AVATAR_MODEL]);
/**
 * Positive, so the avatar sits in front of the camera: at z = 4.9 for a camera at z = 5 looking
 * along -Z.
 */
const AVATAR_OFFSET = 0.1;

type Hand = 'L' | 'R';

interface ControllersPayload {
  transforms: [left?: Matrix4 | null, right?: Matrix4 | null];
}

/** Shows a VR user's head and hands to the room. */
export class VRController {
  private readonly hands = new Map<Hand, Entity>();
  private scene: Scene | null = null;
  private listeners: ListenerManager | null = null;

  constructor(private readonly avatars: AvatarController) {}

  mount(inputEmitter: InputEmitter, scene: Scene, createHandsNow: boolean): void {
    this.scene = scene;
    // Forgets hands from an earlier mount, which may belong to another scene.
    this.hands.clear();
    this.listeners = new ListenerManager(inputEmitter)
      .registerListener(VREventInputs.CONTROLLERS_UPDATE, this.moveHands)
      .registerListener(VREventInputs.VR_ENTER, this.onEnter)
      .registerListener(VREventInputs.VR_EXIT, this.onExit);
    this.listeners.setEnabled(true);
    if (!createHandsNow) return;
    this.getOrCreateHand('R');
    this.getOrCreateHand('L');
  }

  unmount(): void {
    this.listeners?.setEnabled(false);
  }

  private readonly onEnter = (): void => {
    // Model and offset are set first, so that a newly created avatar starts with both. One that
    // already exists changes its model in place.
    this.avatars.setAvatar(assetUrl(AVATAR_MODEL));
    this.avatars.setAvatarOffset(AVATAR_OFFSET);
    this.avatars.enableAvatar(true);
  };

  private readonly onExit = (): void => {
    this.avatars.enableAvatar(false);
    for (const hand of this.hands.values()) setVisible(hand, false);
  };

  private readonly moveHands = ({ transforms: [left, right] }: ControllersPayload): void => {
    // A hand without a matrix stays where it was and keeps its visibility.
    if (right) this.moveHand('R', right);
    if (left) this.moveHand('L', left);
  };

  private moveHand(hand: Hand, matrix: Matrix4): void {
    const entity = this.getOrCreateHand(hand);
    // `setMatrix` overwrites the whole transform, scale included, so the half turn and the model's
    // scale must be applied again after each update.
    const { quaternion, scale } = entity.transform().getMutableState().transform.setMatrix(matrix);
    quaternion.multiply(HALF_TURN);
    scale.setScalar(HAND_SCALE);
    setVisible(entity, true);
  }

  private getOrCreateHand(hand: Hand): Entity {
    const existing = this.hands.get(hand);
    // A hand that was deleted from the scene no longer has one, and is replaced by a new entity.
    if (existing?.tryGetScene()) return existing;
    const entity = nonNull(this.scene)
      .createEntity({ name: `VR Controller (${hand})` })
      .attachSyncedNonpersist(new TransformComponent())
      .attachSyncedNonpersist(new GLTFModelComponent({ uri: assetUrl(HAND_MODEL) }))
      .attachSyncedNonpersist(new VisibleComponent({ visible: false }));
    this.hands.set(hand, entity);
    return entity;
  }
}
