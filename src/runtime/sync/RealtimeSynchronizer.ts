import { FailedToJoinRoomError } from '../errors/FailedToJoinRoomError';
import { NoSuchKeyError } from '../errors/NoSuchKeyError';
import { pollUntil, retryWithBackoff } from '../http/promises';
import { Time } from '../http/Time';
import { log } from '../logging/log';
import type { Entity } from '../scene/Entity';
import type { Scene } from '../scene/Scene';
import { type ActorNumber, PersistenceType } from '../scene/types';
import { Constants } from '../simulation/Constants';
import type { SimMessage } from '../simulation/SimMessage';
import type { Simulator } from '../simulation/Simulator';
import type { LayerSettings } from '../space/layerSettings';
import { Checkpoints } from './Checkpoints';
import { fetchScene } from './fetchScene';
import type { KeyValueStore } from './KeyValueStore';
import type { MasterAllocator } from './MasterAllocator';
import {
  type MasterProtocol,
  MasterProtocols,
  NetworkMessageCodes,
  type NetworkTransport,
  type ReceivedNetworkMessage,
} from './NetworkTransport';
import { PhotonNetworkTransport } from './PhotonNetworkTransport';
import { RelayNetworkTransport } from './RelayNetworkTransport';
import { SceneStore } from './SceneStore';
import type { CheckpointResult, Synchronizer } from './Synchronizer';
import { decodeSimMessage, encodeSimMessage } from './simMessages';

/**
 * A scene that everyone in a room shares. The master of the room reads the stored scene; whoever joins later gets the
 * present one from the master, by way of a copy in the store under a key that is used once.
 */
export class RealtimeSynchronizer implements Synchronizer {
  private readonly store: SceneStore;
  private readonly checkpoints: Checkpoints;
  private room = '';
  private joining: Promise<void> | null = null;
  private hasAskedForScene = false;
  /** From the first answer with a scene. */
  private handOverKey = '';
  private isHandOverRunning = false;
  private isSceneRequestFulfilled = false;
  /** Before that, what other simulators send does not fit the scene that is here. */
  private isSceneReady = false;
  private received: readonly ReceivedNetworkMessage[] = [];
  private emittedCount = 0;

  constructor(
    private readonly masterAllocator: MasterAllocator,
    private readonly transport: NetworkTransport,
    kvs: KeyValueStore,
    private readonly scene: Scene,
    layerSettings: LayerSettings,
    checkpointThrottleMs: number,
  ) {
    this.store = new SceneStore(kvs);
    this.checkpoints = new Checkpoints(scene, layerSettings, checkpointThrottleMs, async () => {
      await this.removeAbsent();
      await this.store.saveScene(this.room, scene);
    });
    transport.setOnMessage((message) => {
      if (message.code === NetworkMessageCodes.STATE_REQUEST) this.answer(message.fromActor);
      if (message.code === NetworkMessageCodes.STATE_RESPONSE) this.receiveAnswer(message);
    });
  }

  static create(
    masterProtocol: MasterProtocol,
    masterAllocator: MasterAllocator,
    kvs: KeyValueStore,
    scene: Scene,
    layerSettings: LayerSettings,
  ): RealtimeSynchronizer {
    return new RealtimeSynchronizer(
      masterAllocator,
      createTransport(masterProtocol, layerSettings),
      kvs,
      scene,
      layerSettings,
      masterProtocol === MasterProtocols.Master ? Constants.checkpointThrottle_ms : -1,
    );
  }

  /** Whether the scene was read, or there was none to read. */
  isSetup(): boolean {
    return this.checkpoints.isSceneFetched;
  }

  setup(room: string): Promise<void> {
    this.joining = this.join(room).then(() => this.scene._setActorNumber(this.myActorNumber()));
    return this.joining;
  }

  async destroy(): Promise<void> {
    log.debug(`Leaving room ${this.room}`);
    // A device that has failed to join may be in the room all the same.
    await this.joining?.catch(() => {});
    this.transport.destroy();
  }

  getScene(): Scene {
    return this.scene;
  }

  getNetworkTransport(): NetworkTransport {
    return this.transport;
  }

  sendMessages(messages: readonly SimMessage[]): void {
    for (const message of messages) this.transport.enqueueMessage(encodeSimMessage(message), {});
    this.transport.sendEnqueuedMessages();
  }

  emitReceivedMessages(simulator: Simulator): void {
    // What a failing handler has left over from the last time comes first.
    while (this.received.length > this.emittedCount) this.emitNext(simulator);
    this.received = this.transport.receiveBufferedMessages();
    this.emittedCount = 0;
    while (this.received.length > this.emittedCount) this.emitNext(simulator);
  }

  enableCheckpointing(isEnabled: boolean): void {
    this.checkpoints.isEnabled = isEnabled;
  }

  allowCheckpoints(): void {
    if (this.isSetup()) this.checkpoints.throttleMs = Constants.checkpointThrottle_ms;
  }

  onConnectionLost(listener: () => void): () => void {
    return this.transport.onConnectionLost(listener);
  }

  maybeCheckpoint(force: boolean): Promise<CheckpointResult> {
    return this.checkpoints.maybeCheckpoint(force);
  }

  myActorNumber(): ActorNumber {
    return this.transport.myActorNumber();
  }

  private emitNext(simulator: Simulator): void {
    const message = this.received[this.emittedCount++] as ReceivedNetworkMessage;
    const { STATE_REQUEST, STATE_RESPONSE, SIM_MESSAGE } = NetworkMessageCodes;
    if (message.code === STATE_REQUEST || message.code === STATE_RESPONSE) this.isSceneReady = true;
    if (message.code !== SIM_MESSAGE || !this.isSceneReady) return;
    const simMessage = decodeSimMessage(message);
    if (simMessage) simulator.emitMessage(simMessage, message.fromActor);
    else log.warn(`Actor ${message.fromActor} sent something that is no message`);
  }

  private async join(room: string): Promise<void> {
    const { transport } = this;
    this.room = room;
    await transport.setup();
    if (!transport.isMasterActor()) {
      if (await transport.roomExists(room)) {
        log.debug(`Found Master in Room: ${room} - not requesting Pumbril Master!`);
      } else {
        await this.masterAllocator.requestMaster(room);
      }
    }
    await transport.createOrJoinRoom(room);
    log.debug(`Joined Room: ${room}`);
    try {
      if (transport.isMasterActor()) {
        log.debug(`Joined as Master - Room: ${room}`);
        await this.loadCheckpoint();
      } else {
        log.debug('Joined as peer. Requesting scene from Master...');
        await this.requestScene();
      }
    } catch (error) {
      this.checkpoints.throttleMs = -1;
      throw new FailedToJoinRoomError(`Failed to Join Room: ${room} - Error: ${error}`);
    }
  }

  private async loadCheckpoint(): Promise<void> {
    const isStored = await fetchScene(this.store, this.room, this.scene);
    this.checkpoints.isSceneFetched = true;
    // Whoever was here when it was stored has gone.
    if (isStored) removeEntities(this.scene, (entity) => entity.persistence() !== PersistenceType.Scene);
  }

  private requestScene(): Promise<void> {
    return retryWithBackoff(
      Time.Seconds(Constants.joinRequestRetryTimeoutMin_s),
      Time.Seconds(Constants.joinRequestRetryTimeoutMax_s),
      Constants.joinRequestRetryAttempts,
      Constants.joinRequestRetryExponent,
      async () => {
        // The answer to the last request may have come late.
        if (this.isSetup()) return;
        this.isSceneRequestFulfilled = false;
        this.hasAskedForScene = true;
        this.transport.enqueueMessage({ code: NetworkMessageCodes.STATE_REQUEST, content: '' }, {});
        this.transport.sendEnqueuedMessages();
        await pollUntil(
          () => this.isSceneRequestFulfilled,
          'Timed out waiting for Master to send scene RESPONSE',
          Constants.joinRequestPollingTimeout_s * 1000,
          Constants.joinRequestPollingAttempts,
        );
      },
      () => !this.isSceneRequestFulfilled,
      log,
    );
  }

  /** As master: stores a copy of the scene for the one who asks, and tells its key. */
  private async answer(actor: ActorNumber): Promise<void> {
    if (!this.transport.isMasterActor()) return;
    try {
      await this.joining;
    } catch {
      // There is no scene here to hand over.
      return;
    }
    let key = this.handOverKeyOf(this.myActorNumber(), actor);
    await this.tryToRemoveAbsent();
    try {
      await this.store.saveScene(key, this.scene);
    } catch (error) {
      log.debug('Error occurred writing scene data to KVS', error);
      key = '';
    }
    const response = { code: NetworkMessageCodes.STATE_RESPONSE, content: key };
    this.transport.enqueueMessage(response, { targetActors: [actor] });
    this.transport.sendEnqueuedMessages();
  }

  private receiveAnswer({ content: key, fromActor }: ReceivedNetworkMessage): void {
    if (!this.hasAskedForScene) return;
    // The store holds other rooms too, and the key is read and then deleted.
    if (key !== '' && key !== this.handOverKeyOf(fromActor, this.myActorNumber())) {
      log.warn(`Actor ${fromActor} sent a key that is not for this device`);
      return;
    }
    if (this.handOverKey === '') {
      this.handOverKey = key;
      this.takeOver(key);
      return;
    }
    log.warn(
      'Receiving scene when I already have a scene! There are probably multiple Masters in this room!',
    );
    // The same master may have answered twice; then the copy goes when it has been read.
    if (key === '' || (key === this.handOverKey && this.isHandOverRunning)) return;
    this.store.deleteScene(key).catch((error: unknown) => {
      log.debug(`Error occurred deleting scene data from KVS: ${error}`);
    });
  }

  /** Reads the copy that the master has stored. Without one, this device goes on with the scene that it has. */
  private async takeOver(key: string): Promise<void> {
    this.isHandOverRunning = true;
    if (key !== '' && (await this.readCopy(key))) {
      await this.tryToRemoveAbsent();
      await this.store.deleteScene(key).catch((error: unknown) => {
        log.debug('Error occurred deleting transient scene data from KVS', error);
      });
    }
    this.isHandOverRunning = false;
    this.isSceneRequestFulfilled = true;
  }

  private async readCopy(key: string): Promise<boolean> {
    const start = Date.now();
    log.debug(`Received scene from Master - Key: ${key}`);
    try {
      await this.store.getScene(key, this.scene);
    } catch (error) {
      if (error instanceof NoSuchKeyError) log.debug(`Scene data is unavailable in KVS - Key: ${key}`);
      else log.debug('Error occurred accessing scene data from KVS', error);
      this.handOverKey = '';
      this.isSceneReady = false;
      return false;
    }
    this.checkpoints.isSceneFetched = true;
    log.debug(`Loaded scene from Master - Key: ${key} in ${Date.now() - start} ms`);
    return true;
  }

  private handOverKeyOf(master: ActorNumber, peer: ActorNumber): string {
    return `${this.room}_transient_${master}_${peer}`;
  }

  /** Removes what belonged to the presence of those who are no longer in the room. */
  private async removeAbsent(): Promise<void> {
    const present = await this.transport.currentActors();
    // After a lost connection this device is missing there, or has another number.
    present.add(this.scene._actorNumber);
    removeEntities(
      this.scene,
      (entity) => entity.persistence() === PersistenceType.Actor && !present.has(entity.owner() ?? -1),
    );
  }

  /** For a hand-over: a few entities too many are better than no scene. */
  private async tryToRemoveAbsent(): Promise<void> {
    try {
      await this.removeAbsent();
    } catch (error) {
      log.warn('Could not tell who is in the room', error);
    }
  }
}

function createTransport(
  masterProtocol: MasterProtocol,
  { relayNetworkTransportIP, useSecureRelayNetworkTransportIP }: LayerSettings,
): NetworkTransport {
  if (relayNetworkTransportIP === '') return new PhotonNetworkTransport(masterProtocol);
  const relay = new RelayNetworkTransport(masterProtocol);
  return useSecureRelayNetworkTransportIP
    ? relay.setIPSecure(relayNetworkTransportIP)
    : relay.setIP(relayNetworkTransportIP);
}

function removeEntities(scene: Scene, isToRemove: (entity: Entity) => boolean): void {
  const entities: Entity[] = [];
  scene.forEachEntity((entity) => {
    if (isToRemove(entity)) entities.push(entity);
  });
  // Some may go with their parents.
  for (const entity of entities) entity.tryRemove();
}
