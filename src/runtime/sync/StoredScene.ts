import { NoSuchKeyError } from '../errors/NoSuchKeyError';
import { log } from '../logging/log';
import type { Scene } from '../scene/Scene';
import type { ActorNumber } from '../scene/types';
import { createEditMessages } from '../simulation/createSyncMessage';
import type { KeyValueStore, VersionedValue } from './KeyValueStore';
import { mergeCopy } from './mergeCopy';
import { NetworkMessageCodes, type NetworkTransport, RoomEvents } from './NetworkTransport';
import { removeAbsent } from './pruning';
import type { RoomMessages } from './RoomMessages';
import { isVisitor, otherMembers } from './roomMembers';
import { decodeStored } from './SceneCopy';
import { encodeScene } from './SceneStore';

/** The content of a `SCENE_STORED` message. */
interface StoredNotice {
  version: string;
  /** Whoever reads it then knows every edit that the sender knows. */
  isLatest: boolean;
  /** It may include edits that were never sent to the room. */
  isNews?: boolean;
  /** The sender has entered a room without editors. What the last ones have not saved is lost. */
  isFirst?: boolean;
}

/** Every failed attempt means that another editor has just saved. */
const MAX_SAVE_ATTEMPTS = 20;

/**
 * The room's scene in the store, which every editor replaces as a whole. It is replaced only by a scene that includes
 * it: the store refuses a write that is not based on the current version.
 */
export class StoredScene {
  /** The stored version that this device's scene includes. Undefined if unknown, null if the store has no versions. */
  base: string | null | undefined;
  /**
   * The editors whose scenes may include edits that were sent before this device could receive them. What the others
   * store, this device's scene already includes.
   */
  private readonly unknown = new Set<ActorNumber>();
  /** Counts the times that anybody has entered the room. */
  private arrivals = 0;
  /** The key of the scene. */
  room = '';

  constructor(
    private readonly scene: Scene,
    private readonly kvs: KeyValueStore,
    private readonly transport: NetworkTransport,
    private readonly messages: RoomMessages,
    /** Applies everything received and sends everything pending. */
    private readonly catchUp: () => void,
    /** Replaces this visitor's scene with the stored one. */
    private readonly reload: () => Promise<void>,
  ) {
    transport.on(RoomEvents.ACTOR_JOINED, (actor) => {
      this.arrivals++;
      // It may get the scene of one of them.
      if (!this.isComplete) this.unknown.add(actor);
    });
  }

  /** Whether this device's scene includes that of every editor in the room. */
  get isComplete(): boolean {
    return !otherMembers(this.transport, true).some((actor) => this.unknown.has(actor));
  }

  /** Call when this device enters the room, or may have missed edits. */
  setComplete(isComplete: boolean): void {
    this.arrivals++;
    this.unknown.clear();
    if (isComplete) return;
    for (const actor of otherMembers(this.transport, true)) this.unknown.add(actor);
    // What they have announced last may still be waiting.
    for (const actor of this.messages.departed) this.unknown.add(actor);
  }

  /** Resolves to null if `known` is still the stored version. */
  async read(known?: string): Promise<VersionedValue | null> {
    const { kvs, room } = this;
    if (kvs.read) return kvs.read(room, known);
    try {
      return { value: await kvs.get(room) };
    } catch (error) {
      if (error instanceof NoSuchKeyError) return {};
      throw error;
    }
  }

  /** Resolves to the revision of the scene that was saved. */
  async save(): Promise<number> {
    const { scene, kvs, room } = this;
    for (let attempt = 0; attempt < MAX_SAVE_ATTEMPTS; attempt++) {
      // Await only when necessary: an unmounting layer relies on the scene being serialized synchronously.
      const pruning = removeAbsent(scene, this.transport);
      if (pruning) await pruning;
      // From here to the request nothing may change: the scene that is written has to include `base`.
      this.catchUp();
      const { base, arrivals } = this;
      const revision = scene._persistentRevision;
      if (base === null || !kvs.replace) {
        await kvs.set(room, encodeScene(scene));
        return revision;
      }
      const version = base === undefined ? null : await kvs.replace(room, encodeScene(scene), base);
      if (version !== null) {
        this.base = version;
        this.catchUp();
        const isNews = !this.isComplete || !this.messages.isInRoom;
        // Whoever has arrived since may lack the edits made meanwhile.
        this.announce({ isLatest: arrivals === this.arrivals, isNews });
        return revision;
      }
      await this.merge();
    }
    throw new Error('Other editors kept replacing the stored scene');
  }

  /** Takes in what another device has stored, and passes on to the room what it did not send there. */
  async merge(): Promise<void> {
    const { scene, transport, messages } = this;
    const stored = await this.read(this.base ?? undefined);
    if (!stored) return;
    if (stored.value !== undefined) {
      const copy = decodeStored(stored.value);
      this.catchUp();
      const { taken } = mergeCopy(scene, copy);
      if (!isVisitor(transport)) messages.send(createEditMessages(scene, taken));
    }
    this.base = stored.version ?? null;
  }

  /** Lets the others save without reading this version first, or tells them to read it. */
  announce(details: Omit<StoredNotice, 'version'>): void {
    if (!this.base || isVisitor(this.transport)) return;
    const notice: StoredNotice = { version: this.base, ...details };
    const content = JSON.stringify(notice);
    this.transport.enqueueMessage({ code: NetworkMessageCodes.SCENE_STORED, content }, {});
    this.transport.sendEnqueuedMessages();
  }

  /** Call in order with the edits that the room delivers. */
  async receiveNotice(content: string, sender: ActorNumber): Promise<void> {
    // Older versions of the app send a number.
    if (!content.startsWith('{')) return;
    const { transport, unknown } = this;
    const { version, isLatest, isNews, isFirst }: StoredNotice = JSON.parse(content);
    if (isNews) unknown.add(sender);
    // Without a member list, nobody knows whose edits this device may lack.
    if (transport.members() && !unknown.has(sender)) {
      this.base = version;
      return;
    }
    const actor = transport.myActorNumber();
    try {
      await (isFirst && isVisitor(transport) ? this.reload() : this.merge());
      if (isLatest && actor === transport.myActorNumber()) unknown.delete(sender);
    } catch (error) {
      log.warn('Could not read the stored scene', error);
    }
  }
}
