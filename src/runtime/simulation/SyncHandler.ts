import { log } from '../logging/log';
import type { Scene } from '../scene/Scene';
import { JsonDeserializer } from '../scene/serializer/JsonDeserializer';
import { JsonSerializer } from '../scene/serializer/JsonSerializer';
import type { ActorNumber } from '../scene/types';
import type { Synchronizer } from '../sync/Synchronizer';
import { MessageBuffer } from './MessageBuffer';
import { SceneSync } from './SceneSync';
import { type SimMessage, SimMessageCodes } from './SimMessage';

const SYNC_INTERVAL_MS = 150;
/** How old a received batch must be before it is applied, so that later ones have time to arrive in order. */
const DELAY_MS = 3 * SYNC_INTERVAL_MS;

interface DebugEmitter {
  emit(event: string, payload: unknown): void;
}

/** Sends this device's changes of the scene in batches, and applies those of the others. */
export class SyncHandler {
  private readonly incoming = new Map<ActorNumber, MessageBuffer>();
  private readonly outgoing = new SceneSync();
  private lastSentMs = Date.now();
  private debugEmitter: DebugEmitter | null = null;
  private readonly bufferedCounts = new Map<ActorNumber, number>();
  private readonly lastApplied = new Map<ActorNumber, string>();

  /** With an interval of -1 nothing is sent but by `syncNow`. */
  constructor(
    private readonly synchronizer: Synchronizer,
    private readonly serializer = new JsonSerializer(),
    private readonly deserializer = new JsonDeserializer(),
    private readonly syncIntervalMs = SYNC_INTERVAL_MS,
  ) {}

  receiveSync(message: SimMessage, fromActor: ActorNumber): void {
    if (message.code !== SimMessageCodes.SYNC) throw new Error('SyncHandler only handles SYNC messages!');
    let buffer = this.incoming.get(fromActor);
    if (!buffer) {
      buffer = new MessageBuffer(DELAY_MS);
      this.incoming.set(fromActor, buffer);
    }
    buffer.enqueue(message);
  }

  /** Applies every batch that is due. */
  maybeApplySyncs(scene: Scene): void {
    let hasApplied = false;
    for (const [actor, buffer] of this.incoming) {
      if (this.debugEmitter) this.bufferedCounts.set(actor, buffer.size());
      while (buffer.ready()) {
        const sync = this.decode(buffer.dequeue());
        sync.applyToScene(scene);
        hasApplied = true;
        if (this.debugEmitter) this.lastApplied.set(actor, sync.toString());
      }
    }
    this.debugEmitter?.emit('bufferedSyncs', this.bufferedCounts);
    if (hasApplied) this.debugEmitter?.emit('lastAppliedSync', this.lastApplied);
  }

  /** Takes in the changes of this frame, and sends the batch when the interval has passed. */
  maybeSync(): void {
    // Without a room nobody is there to tell.
    if (!this.synchronizer.getNetworkTransport()) return;
    this.outgoing.addSceneDelta(this.synchronizer.getScene().delta());
    if (this.syncIntervalMs === -1) return;
    const now = Date.now();
    if (now - this.lastSentMs < this.syncIntervalMs) return;
    this.lastSentMs = now;
    this.syncNow();
    this.outgoing.clean();
  }

  syncNow(): void {
    if (this.outgoing.empty()) return;
    this.serializer.serializeNonPrimitive('sync', this.outgoing);
    const content = this.serializer.getEncodeObj();
    this.synchronizer.sendMessages([{ code: SimMessageCodes.SYNC, content, timeSentMs: Date.now() }]);
    this.debugEmitter?.emit('lastSentSync', this.outgoing.toString());
  }

  __setDebugEmitter(emitter: DebugEmitter): void {
    this.debugEmitter = emitter;
  }

  private decode(message: SimMessage | undefined): SceneSync {
    this.deserializer.decodeFromObj(message?.content);
    const sync = this.deserializer.deserializeNonPrimitive('sync', SceneSync);
    if (this.deserializer.errors.length > 0)
      log.warn('Parts of a sync were skipped', this.deserializer.errors);
    return sync;
  }
}
