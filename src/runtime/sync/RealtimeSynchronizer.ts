import { FailedToJoinRoomError } from '../errors/FailedToJoinRoomError';
import { log } from '../logging/log';
import type { Scene } from '../scene/Scene';
import type { ActorNumber } from '../scene/types';
import { Constants } from '../simulation/Constants';
import type { SimMessage } from '../simulation/SimMessage';
import type { Simulator } from '../simulation/Simulator';
import type { LayerSettings } from '../space/layerSettings';
import { CheckpointNotices } from './CheckpointNotices';
import { Checkpoints } from './Checkpoints';
import type { KeyValueStore } from './KeyValueStore';
import type { MasterAllocator } from './MasterAllocator';
import {
  type MasterProtocol,
  MasterProtocols,
  NetworkMessageCodes,
  type NetworkTransport,
} from './NetworkTransport';
import { PhotonNetworkTransport } from './PhotonNetworkTransport';
import { removeAbsent } from './pruning';
import { RelayNetworkTransport } from './RelayNetworkTransport';
import { RoomMessages } from './RoomMessages';
import { RESPONSE_TIMEOUT_MS, SceneLoader } from './SceneLoader';
import { encodeScene } from './SceneStore';
import { Signal } from './Signal';
import type { CheckpointResult, Synchronizer } from './Synchronizer';
import { snapshotKey, writeSnapshot } from './sceneSnapshot';

/**
 * Synchronizes a scene across a room. The first member loads the checkpoint; later ones get the current scene from a
 * member, through a snapshot in the store under a single-use key. `service/README.md` describes the protocol.
 */
export class RealtimeSynchronizer implements Synchronizer {
  private readonly checkpoints: Checkpoints;
  private readonly notices: CheckpointNotices;
  private readonly messages: RoomMessages;
  private loader: SceneLoader | null = null;
  private room = '';
  private joining: Promise<void> | null = null;
  private catchUp: (() => void) | null = null;
  private readonly started = new Signal();
  private readonly servedActors = new Set<ActorNumber>();

  constructor(
    private readonly masterAllocator: MasterAllocator,
    private readonly transport: NetworkTransport,
    private readonly kvs: KeyValueStore,
    private readonly scene: Scene,
    layerSettings: LayerSettings,
    checkpointThrottleMs: number,
  ) {
    this.checkpoints = new Checkpoints(scene, layerSettings, checkpointThrottleMs, () => this.save());
    this.notices = new CheckpointNotices(transport);
    this.messages = new RoomMessages(transport);
    transport.setOnMessage((message) => {
      if (message.code === NetworkMessageCodes.STATE_REQUEST) this.sendSnapshot(message.fromActor);
      if (message.code === NetworkMessageCodes.STATE_RESPONSE) this.loader?.receiveResponse(message);
      if (message.code === NetworkMessageCodes.CHECKPOINT_NOTICE) this.notices.receive(message);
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
      createTransport(masterProtocol, layerSettings, kvs),
      kvs,
      scene,
      layerSettings,
      masterProtocol === MasterProtocols.Master ? Constants.checkpointThrottle_ms : -1,
    );
  }

  /** Whether the scene has been loaded, or there was none to load. */
  isSetup(): boolean {
    return this.loader?.isLoaded ?? false;
  }

  setup(room: string): Promise<void> {
    this.joining = this.join(room);
    return this.joining;
  }

  async destroy(): Promise<void> {
    log.debug(`Leaving room ${this.room}`);
    // A device whose join has failed may still be in the room.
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
    this.messages.send(messages);
  }

  emitReceivedMessages(simulator: Simulator): void {
    if (this.isSetup()) this.messages.emitTo(simulator);
    else this.messages.discard();
  }

  departedActors(): Iterable<ActorNumber> {
    return this.messages.departed;
  }

  setCatchUp(catchUp: () => void): void {
    this.catchUp = catchUp;
    this.started.notify();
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
    this.checkpoints.isSceneFetched = this.isSetup();
    if (force) this.catchUp?.();
    return this.checkpoints.maybeCheckpoint(force);
  }

  myActorNumber(): ActorNumber {
    return this.transport.myActorNumber();
  }

  private async join(room: string): Promise<void> {
    const { transport, scene } = this;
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
    this.loader = new SceneLoader(room, scene, transport, this.kvs, this.messages);
    try {
      await this.loader.load();
    } catch (error) {
      this.checkpoints.throttleMs = -1;
      throw new FailedToJoinRoomError(`Failed to Join Room: ${room} - Error: ${error}`);
    }
    scene._setActorNumber(this.myActorNumber());
  }

  /** Stores a hand-over snapshot of the scene for an actor that requested it, and sends that actor the key. */
  private async sendSnapshot(actor: ActorNumber): Promise<void> {
    const { transport, scene } = this;
    const me = this.myActorNumber();
    const members = transport.members();
    // One snapshot per joining actor, so repeated requests cannot keep this device uploading.
    if (members ? actor <= me || this.servedActors.has(actor) : !transport.isMasterActor()) return;
    this.servedActors.add(actor);
    try {
      await this.joining;
    } catch {
      // The join failed, so there is no scene to send.
      return;
    }
    // The snapshot must include every message from before the actor joined.
    const canCatchUp = () => this.catchUp !== null || !members || !this.messages.hasBacklog();
    await this.started.waitUntil(canCatchUp, RESPONSE_TIMEOUT_MS);
    await removeAbsent(scene, transport)?.catch((error: unknown) => {
      log.warn('Could not list the actors of the room', error);
    });
    if (!canCatchUp()) return;

    let key = snapshotKey(this.room, me, actor);
    try {
      this.catchUp?.();
      const position = members && this.messages.position();
      await this.kvs.set(key, writeSnapshot(scene, position, members?.get(me)?.isEditor === false));
    } catch (error) {
      log.debug('Error occurred writing scene data to KVS', error);
      key = '';
    }
    transport.enqueueMessage(
      { code: NetworkMessageCodes.STATE_RESPONSE, content: key },
      { targetActors: [actor] },
    );
    transport.sendEnqueuedMessages();
  }

  /** Writes the checkpoint, and retries if it may have overwritten a newer one from another editor. */
  private async save(): Promise<void> {
    const { scene } = this;
    let savedRevision: number | null = null;
    for (let mayBeStale = true; mayBeStale; ) {
      this.catchUp?.();
      // Await only when necessary: an unmounting layer relies on the scene being serialized synchronously.
      const pruning = removeAbsent(scene, this.transport);
      if (pruning) await pruning;
      if (scene._persistentRevision === savedRevision) return;
      const isRetry = savedRevision !== null;
      savedRevision = scene._persistentRevision;
      const json = encodeScene(scene);
      mayBeStale = await this.notices.guard(() => this.kvs.set(this.room, json), isRetry);
    }
  }
}

function createTransport(
  masterProtocol: MasterProtocol,
  { relayNetworkTransportIP, useSecureRelayNetworkTransportIP }: LayerSettings,
  kvs: KeyValueStore,
): NetworkTransport {
  if (relayNetworkTransportIP === '') return new PhotonNetworkTransport(masterProtocol);
  const relay = new RelayNetworkTransport(masterProtocol).setTokenProvider((url) => kvs.getTokenFor?.(url));
  return useSecureRelayNetworkTransportIP
    ? relay.setIPSecure(relayNetworkTransportIP)
    : relay.setIP(relayNetworkTransportIP);
}
