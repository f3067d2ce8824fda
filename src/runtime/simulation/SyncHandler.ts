import { log } from '../logging/log';
import type { Scene } from '../scene/Scene';
import { JsonDeserializer } from '../scene/serializer/JsonDeserializer';
import { JsonSerializer } from '../scene/serializer/JsonSerializer';
import { type ActorNumber, type EntityID, PersistenceType } from '../scene/types';
import type { Synchronizer } from '../sync/Synchronizer';
import { applyPresence } from './applyPresence';
import { type EntityWrite, WHOLE_ENTITY } from './entityActions';
import { MessageBuffer } from './MessageBuffer';
import { SceneSync } from './SceneSync';
import { type SimMessage, SimMessageCodes } from './SimMessage';

const SYNC_INTERVAL_MS = 150;
/** Received batches are delayed this long to smooth out network jitter. */
const DELAY_MS = 3 * SYNC_INTERVAL_MS;

interface DebugEmitter {
  emit(event: string, payload: unknown): void;
}

/** A local batch or entity action that has been sent but not yet reached in room order. */
interface Unconfirmed {
  seq: number;
  sync?: SceneSync;
  write?: EntityWrite;
}

interface Incoming {
  timeSentMs: number;
  fromActor: ActorNumber;
  sync: SceneSync;
  isFromVisitor?: boolean;
  /** Set for the echo of a local batch, which only marks its position in room order. */
  own?: Unconfirmed;
}

/**
 * Sends this device's scene changes in batches and applies those of other devices. All devices apply batches in the
 * order in which the room delivered them, so the last write to a component wins. Local writes are applied
 * immediately; until the room echoes them, the earlier remote writes that they supersede are skipped.
 */
export class SyncHandler {
  private readonly incoming = new MessageBuffer<Incoming>(DELAY_MS);
  private outgoing = new SceneSync();
  private unconfirmed: Unconfirmed[] = [];
  private lastSentMs = Date.now();
  private debugEmitter: DebugEmitter | null = null;
  private readonly bufferedCounts = new Map<ActorNumber, number>();
  private readonly lastApplied = new Map<ActorNumber, string>();

  /** With an interval of -1, only `syncNow` sends. */
  constructor(
    private readonly synchronizer: Synchronizer,
    private readonly serializer = new JsonSerializer(),
    private readonly deserializer = new JsonDeserializer(),
    private readonly syncIntervalMs = SYNC_INTERVAL_MS,
  ) {}

  receiveSync(message: SimMessage, fromActor: ActorNumber, isFromVisitor?: boolean): void {
    if (message.code !== SimMessageCodes.SYNC) throw new Error('SyncHandler only handles SYNC messages!');
    const sync = this.decode(message);
    // All senders share one queue, so a sender whose clock is ahead must not block it.
    const timeSentMs = Math.min(message.timeSentMs, Date.now());
    if (sync) this.incoming.enqueue({ timeSentMs, fromActor, sync, isFromVisitor });
  }

  /** Handles the room's echo of a message that this device sent. */
  receiveEcho({ seq }: SimMessage): void {
    const own = this.unconfirmed.find((entry) => entry.seq === seq);
    if (own?.sync) {
      this.incoming.enqueue({
        timeSentMs: 0,
        fromActor: this.synchronizer.myActorNumber(),
        sync: own.sync,
        own,
      });
    } else if (own?.write) {
      this.applyBuffered(own.write.id);
      this.unconfirmed = this.unconfirmed.filter((entry) => entry !== own);
    }
  }

  /** Registers an entity action that this device has just sent. */
  trackWrite({ seq }: SimMessage, write: EntityWrite): void {
    if (seq !== undefined) this.unconfirmed.push({ seq, write });
  }

  /** Brings an entity up to date for a received action. Returns false if a local write supersedes the action. */
  prepareWrite({ id, field }: EntityWrite): boolean {
    this.applyBuffered(id);
    this.collect();
    return field === WHOLE_ENTITY || !this.isSuperseded(id, field);
  }

  /** Applies every batch that is due. */
  maybeApplySyncs(scene: Scene): void {
    if (this.debugEmitter) this.countBuffered();
    let hasApplied = false;
    while (this.incoming.ready()) hasApplied = this.applyNext(scene) || hasApplied;
    this.debugEmitter?.emit('bufferedSyncs', this.bufferedCounts);
    if (hasApplied) this.debugEmitter?.emit('lastAppliedSync', this.lastApplied);
  }

  /** Applies buffered batches without their delay: all of them, or up to the last one that touches an entity. */
  applyBuffered(id?: EntityID): void {
    const buffered = this.incoming.toArray();
    let count = buffered.length;
    while (id !== undefined && count > 0 && !buffered[count - 1]?.sync.touches(id)) count--;
    while (count-- > 0) this.applyNext(this.synchronizer.getScene());
  }

  /** Collects this frame's changes, and sends the batch when the interval has passed. */
  maybeSync(): void {
    this.collect();
    if (this.syncIntervalMs === -1) return;
    const now = Date.now();
    if (now - this.lastSentMs < this.syncIntervalMs) return;
    this.lastSentMs = now;
    this.sendAndRestart();
  }

  /** Sends all pending changes immediately. Safe to call during or between frames. */
  flush(): void {
    this.collect();
    this.sendAndRestart();
  }

  /** Sends the batch without clearing it. */
  syncNow(): void {
    const sync = this.outgoing;
    if (sync.empty()) return;
    this.serializer.serializeNonPrimitive('sync', sync);
    const content = this.serializer.getEncodeObj();
    const message: SimMessage = { code: SimMessageCodes.SYNC, content, timeSentMs: Date.now() };
    this.synchronizer.sendMessages([message]);
    sync.markSent();
    if (message.seq !== undefined) this.unconfirmed.push({ seq: message.seq, sync });
    this.debugEmitter?.emit('lastSentSync', sync.toString());
  }

  __setDebugEmitter(emitter: DebugEmitter): void {
    this.debugEmitter = emitter;
  }

  private collect(): void {
    if (this.synchronizer.getNetworkTransport())
      this.outgoing.addSceneDelta(this.synchronizer.getScene().delta());
  }

  private sendAndRestart(): void {
    if (this.outgoing.empty()) return;
    this.syncNow();
    this.outgoing = new SceneSync();
  }

  /** Applies the next buffered batch. Returns false for the echo of a local batch. */
  private applyNext(scene: Scene): boolean {
    const { sync, fromActor, isFromVisitor, own } = this.incoming.dequeue() as Incoming;
    if (own) {
      // Also drops earlier messages whose echo was lost in a reconnect.
      this.unconfirmed = this.unconfirmed.filter(({ seq }) => seq > own.seq);
      return false;
    }
    // The presence of a sender that has left may already have been cleaned up, and must not come back.
    const hasLeft = this.synchronizer.getNetworkTransport()?.members()?.has(fromActor) === false;
    if (isFromVisitor) {
      if (!hasLeft) applyPresence(sync, scene, [fromActor]);
    } else {
      if (hasLeft) sync.retainEntities((id) => !addsPresence(sync, id));
      this.collect();
      sync.applyToScene(scene, this.isSuperseded);
      this.resendSurvivors(sync, scene);
    }
    if (this.debugEmitter) this.lastApplied.set(fromActor, sync.toString());
    return true;
  }

  private readonly isSuperseded = (id: EntityID, field: string): boolean => {
    if (this.outgoing.touches(id, field)) return true;
    for (const { sync, write } of this.unconfirmed) {
      if (sync?.touches(id, field)) return true;
      if (write?.id === id && (write.field === field || write.field === WHOLE_ENTITY)) return true;
    }
    return false;
  };

  /**
   * A component that survived a peer's deletion here no longer exists on other devices, which would skip a plain
   * update to it.
   */
  private resendSurvivors({ deleted }: SceneSync, scene: Scene): void {
    for (const [id, classNames] of deleted) {
      for (const className of classNames) {
        const component = scene.tryGetEntityByID(id)?.tryGetComponentByName(className);
        if (component?.isSynchronized()) this.outgoing.addNew(component);
      }
    }
  }

  private countBuffered(): void {
    const counts = this.bufferedCounts;
    for (const actor of counts.keys()) counts.set(actor, 0);
    for (const { fromActor, own } of this.incoming.toArray()) {
      if (!own) counts.set(fromActor, (counts.get(fromActor) ?? 0) + 1);
    }
  }

  private decode({ content }: SimMessage): SceneSync | null {
    const { deserializer } = this;
    try {
      deserializer.decodeFromObj(content);
      const sync = deserializer.deserializeNonPrimitive('sync', SceneSync);
      if (deserializer.errors.length > 0) log.warn('Parts of a sync were skipped', deserializer.errors);
      return sync;
    } catch (error) {
      log.warn(`Skipped a malformed sync: ${error}`);
      return null;
    }
  }
}

function addsPresence(sync: SceneSync, id: EntityID): boolean {
  const added = sync.new.get(id);
  return added !== undefined && added.parseMeta().persistence !== PersistenceType.Scene;
}
