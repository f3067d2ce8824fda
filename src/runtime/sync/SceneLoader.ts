import { NoSuchKeyError } from '../errors/NoSuchKeyError';
import { OxlError } from '../errors/OxlError';
import { retryWithBackoff } from '../http/promises';
import { Time } from '../http/Time';
import { log } from '../logging/log';
import type { Entity } from '../scene/Entity';
import { LOCAL_BITMASK } from '../scene/getGlobalID';
import type { Scene } from '../scene/Scene';
import { type ActorNumber, PersistenceType } from '../scene/types';
import { applyPresence } from '../simulation/applyPresence';
import { Constants } from '../simulation/Constants';
import type { SceneSync } from '../simulation/SceneSync';
import { fetchScene } from './fetchScene';
import type { KeyValueStore } from './KeyValueStore';
import {
  NetworkMessageCodes,
  type NetworkTransport,
  type ReceivedNetworkMessage,
  RoomEvents,
  type RoomMembers,
} from './NetworkTransport';
import { removeAbsent, removeEntities } from './pruning';
import type { RoomMessages } from './RoomMessages';
import { SceneStore } from './SceneStore';
import { Signal } from './Signal';
import { readPresence, readSnapshot, snapshotKey } from './sceneSnapshot';

export const RESPONSE_TIMEOUT_MS =
  Constants.joinRequestPollingTimeout_s * (Constants.joinRequestPollingAttempts - 1) * 1000;
/** Short, because any user can idle in a room without responding, and a visitor's snapshot contains only avatars. */
const VISITOR_TIMEOUT_MS = 2000;
const MAX_VISITOR_REQUESTS = 2;

/** Loads the scene after joining a room: from a member if possible, otherwise from the checkpoint. */
export class SceneLoader {
  /** The scene has been loaded, or there was none to load. */
  isLoaded = false;

  /** The member whose response is awaited. */
  private awaitedMember: ActorNumber | 'master' | null = null;
  private response: ReceivedNetworkMessage | null = null;
  /** If the join ended without a snapshot, one that the master sends later is still loaded. */
  private acceptsLateSnapshot = false;
  private readonly changed = new Signal();
  /** Entities left in the scene from an earlier session. */
  private readonly leftovers: ReadonlySet<Entity>;

  constructor(
    private readonly room: string,
    private readonly scene: Scene,
    private readonly transport: NetworkTransport,
    private readonly kvs: KeyValueStore,
    private readonly messages: RoomMessages,
  ) {
    this.leftovers = new Set(scene._actorNumber === 0 ? [] : scene._entities.values());
    transport.on(RoomEvents.ACTOR_LEFT, () => this.changed.notify());
    transport.onConnectionLost(() => this.changed.notify());
  }

  async load(): Promise<void> {
    const me = this.transport.myActorNumber();
    const members = this.transport.members();
    // A `Master` device sends a request too: the room's scene may be newer than the checkpoint.
    const isFirst = members
      ? [...members.keys()].every((actor) => actor >= me)
      : this.transport.isMasterActor();
    if (isFirst) {
      log.debug(`Joined as Master - Room: ${this.room}`);
      return this.loadCheckpoint();
    }
    log.debug('Joined as peer. Requesting scene from Master...');
    return members ? this.loadFromMembers(members) : this.loadFromMaster();
  }

  receiveResponse(response: ReceivedNetworkMessage): void {
    const { content: key, fromActor } = response;
    // The key is read and then deleted, so it must not name anything else in the store.
    if (key !== '' && key !== snapshotKey(this.room, fromActor, this.transport.myActorNumber())) {
      log.warn(`Actor ${fromActor} sent a key that is not for this device`);
    } else if (!this.response && (this.awaitedMember === fromActor || this.awaitedMember === 'master')) {
      this.response = response;
      this.changed.notify();
    } else if (this.acceptsLateSnapshot) {
      this.loadMasterSnapshot(response);
    } else if (this.awaitedMember !== null && key !== '' && key !== this.response?.content) {
      log.warn(
        'Receiving scene when I already have a scene! There are probably multiple Masters in this room!',
      );
      this.kvs.delete(key).catch((error: unknown) => {
        log.debug(`Error occurred deleting scene data from KVS: ${error}`);
      });
    }
  }

  private async loadFromMembers(members: RoomMembers): Promise<void> {
    const me = this.transport.myActorNumber();
    const earlier = [...members.keys()].filter((actor) => actor < me).sort((a, b) => a - b);
    const visitors = earlier.filter((actor) => !members.get(actor)?.isEditor);
    for (const editor of earlier.filter((actor) => !visitors.includes(actor))) {
      const response = await this.requestScene(editor, RESPONSE_TIMEOUT_MS);
      if (response && (await this.loadSnapshot(response))) return;
    }

    let presence: SceneSync | undefined;
    for (const visitor of visitors.slice(0, MAX_VISITOR_REQUESTS)) {
      const response = await this.requestScene(visitor, VISITOR_TIMEOUT_MS);
      if (response) presence = (await this.consumeSnapshot(response.content, readPresence))?.value;
      if (presence) break;
    }
    await this.loadCheckpoint();
    if (presence) applyPresence(presence, this.scene, this.otherVisitors());
  }

  /** For a room service that does not list its members: only the master responds, and there is no fallback. */
  private async loadFromMaster(): Promise<void> {
    const response = await retryWithBackoff(
      Time.Seconds(Constants.joinRequestRetryTimeoutMin_s),
      Time.Seconds(Constants.joinRequestRetryTimeoutMax_s),
      Constants.joinRequestRetryAttempts,
      Constants.joinRequestRetryExponent,
      async () => {
        // The response to the previous request may have arrived during the backoff.
        const received = this.response ?? (await this.requestScene('master', RESPONSE_TIMEOUT_MS));
        if (received) return received;
        throw new OxlError('Timed out waiting for Master to send scene RESPONSE');
      },
      () => true,
      log,
    );
    await this.loadMasterSnapshot(response);
  }

  private async loadMasterSnapshot(response: ReceivedNetworkMessage): Promise<void> {
    this.acceptsLateSnapshot = false;
    this.response = response;
    this.acceptsLateSnapshot = !(await this.loadSnapshot(response));
  }

  /** Requests the scene. Resolves to null if the member does not respond or leaves. */
  private async requestScene(
    member: ActorNumber | 'master',
    timeoutMs: number,
  ): Promise<ReceivedNetworkMessage | null> {
    const { transport } = this;
    const hasLeft = () => member !== 'master' && !transport.members()?.has(member);
    if (hasLeft()) return null;
    this.awaitedMember = member;
    this.response = null;
    const request = { code: NetworkMessageCodes.STATE_REQUEST, content: '' };
    transport.enqueueMessage(request, member === 'master' ? {} : { targetActors: [member] });
    transport.sendEnqueuedMessages();
    await this.changed.waitUntil(() => this.response !== null || hasLeft(), timeoutMs);
    return this.response;
  }

  private async loadSnapshot(response: ReceivedNetworkMessage): Promise<boolean> {
    const { scene, messages } = this;
    const snapshot = await this.consumeSnapshot(response.content, (json) =>
      readSnapshot(json, scene, this.otherVisitors()),
    );
    if (!snapshot) return false;
    if (snapshot.value) messages.resumeFrom(response.fromActor, snapshot.value);
    else messages.discard(response);
    this.finish((entity) => entity.persistence() !== PersistenceType.None && this.leftovers.has(entity));
    await removeAbsent(scene, this.transport)?.catch((error: unknown) => {
      log.warn('Could not list the actors of the room', error);
    });
    return true;
  }

  /** Reads a snapshot and deletes it. Resolves to null if it is missing or unreadable. */
  private async consumeSnapshot<T>(key: string, read: (json: string) => T): Promise<{ value: T } | null> {
    if (key === '') return null;
    const start = Date.now();
    log.debug(`Received scene from Master - Key: ${key}`);
    try {
      const value = read(await this.kvs.get(key));
      log.debug(`Loaded scene from Master - Key: ${key} in ${Date.now() - start} ms`);
      this.kvs.delete(key).catch((error: unknown) => {
        log.debug('Error occurred deleting transient scene data from KVS', error);
      });
      return { value };
    } catch (error) {
      if (error instanceof NoSuchKeyError) log.debug(`Scene data is unavailable in KVS - Key: ${key}`);
      else log.debug('Error occurred accessing scene data from KVS', error);
      return null;
    }
  }

  private async loadCheckpoint(): Promise<void> {
    const isStored = await fetchScene(new SceneStore(this.kvs), this.room, this.scene);
    this.finish((entity) => {
      const isLeftover = this.leftovers.has(entity);
      // The actors that were present when the checkpoint was written have left.
      if (isStored) return isLeftover || entity.persistence() !== PersistenceType.Scene;
      return isLeftover && entity.persistence() === PersistenceType.Actor;
    });
  }

  private finish(isObsolete: (entity: Entity) => boolean): void {
    const { scene } = this;
    // Stored ids may carry this device's actor number from an earlier room. Starting above all of them keeps the id of
    // a deleted entity from being reused while messages about it are still in flight.
    for (const id of scene._entities.keys()) {
      scene._idAutoincrement = Math.max(scene._idAutoincrement, id & LOCAL_BITMASK);
    }
    removeEntities(scene, isObsolete);
    this.isLoaded = true;
    // Loading replaces entities, which must not be broadcast as an edit.
    scene.delta()._forgetLocalChanges();
  }

  private otherVisitors(): ActorNumber[] {
    const me = this.transport.myActorNumber();
    const others = [...(this.transport.members() ?? [])].filter(([actor]) => actor !== me);
    return others.filter(([, { isEditor }]) => !isEditor).map(([actor]) => actor);
  }
}
