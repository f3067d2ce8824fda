import type { Entity } from '../scene/Entity';
import { type ActorNumber, PersistenceType } from '../scene/types';
import { type NetworkTransport, RoomEvents } from '../sync/NetworkTransport';
import type { CheckpointResult, Synchronizer } from '../sync/Synchronizer';
import { ActionPackHandler } from './ActionPackHandler';
import type { ActionPayloadOf } from './actions';
import { RoomActions } from './actions';
import { LocalLayerSimulator } from './LocalLayerSimulator';
import { SimMessageCodes } from './SimMessage';
import { SyncHandler } from './SyncHandler';

/** Runs a layer whose scene is shared with a room. Made when its synchronizer is set up. */
export class LayerSimulator extends LocalLayerSimulator {
  private readonly syncHandler: SyncHandler;
  private readonly actionPackHandler: ActionPackHandler;

  constructor(private readonly sharing: Synchronizer) {
    super(sharing.getScene());
    this.syncHandler = new SyncHandler(sharing);
    this.simulator.registerMessageHandler(SimMessageCodes.SYNC, (message, from) =>
      this.syncHandler.receiveSync(message, from),
    );
    this.actionPackHandler = new ActionPackHandler(this.emitter, this.constants, sharing);
    this.simulator.registerMessageHandler(SimMessageCodes.ACTION, (message, from, scene) =>
      this.actionPackHandler.receiveAction(message, from, scene),
    );
    const transport = sharing.getNetworkTransport();
    if (transport) this.followRoom(transport);
  }

  override synchronizer(): Synchronizer {
    return this.sharing;
  }

  override myActorNumber(): ActorNumber {
    return this.sharing.myActorNumber();
  }

  /** Runs an action here and on every other device of the room. */
  override emit<A extends string>(action: A, payload?: ActionPayloadOf<A>): void {
    super.emit(action, payload);
    this.actionPackHandler.sendAction(action, payload);
  }

  /** Runs an action here only, as often as told. */
  emitPredicted(action: string, payload?: unknown, count = 1): void {
    for (let i = 0; i < count; i++) this.run(action, true, payload);
  }

  /** Runs the received actions and applies the changes of the others that are due. */
  fixedUpdate(): void {
    this.sharing.emitReceivedMessages(this.simulator);
    this.syncHandler.maybeApplySyncs(this.getScene());
  }

  /** Takes in this frame's changes for the others. */
  update(): void {
    this.syncHandler.maybeSync();
  }

  /** Stores the scene when it is time to, or at once. */
  postUpdate(force: boolean): Promise<CheckpointResult> {
    return this.sharing.maybeCheckpoint(force);
  }

  /** Sends what is left. The synchronizer is its owner's to end. */
  override destroy(): void {
    this.syncHandler.syncNow();
  }

  private followRoom(transport: NetworkTransport): void {
    transport.on(RoomEvents.ACTOR_JOINED, (actor) => {
      if (transport.isMasterActor() && transport.isInRoom()) this.emit(RoomActions.ACTOR_JOINED, actor);
    });
    transport.on(RoomEvents.ACTOR_LEFT, (actor) => {
      // After a lost connection this device has another number, while its entities keep the first.
      const isOwn = actor === this.myActorNumber() || actor === this.getScene()._actorNumber;
      if (isOwn || !transport.isMasterActor()) return;
      this.emit(RoomActions.ACTOR_LEFT, actor);
      this.cleanUpAfter(actor);
    });
  }

  /** Leaves only what belongs to the scene itself. */
  private cleanUpAfter(actor: ActorNumber): void {
    const entities: Entity[] = [];
    this.getScene().forEachEntity((entity) => {
      if (entity.owner() === actor) entities.push(entity);
    });
    for (const entity of entities) {
      if (entity.persistence() !== PersistenceType.Scene) {
        entity.tryRemove(false);
        continue;
      }
      for (const component of Object.values(entity.components())) {
        if (!component.isPersisted()) component.detach();
      }
    }
  }
}
