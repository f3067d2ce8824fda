import {
  NetworkMessageCodes,
  type NetworkMessageOptions,
  NetworkReceiverGroups,
  type NetworkTransport,
  type ReceivedNetworkMessage,
} from './NetworkTransport';
import { Signal } from './Signal';

/** Maximum time a save waits for an unresponsive relay. */
const ECHO_TIMEOUT_MS = 3000;

/**
 * Detects checkpoints that overlap. The store keeps whichever write arrives last, which may be the older scene, so each
 * editor announces its write in the room first and checks afterwards whether another one was announced meanwhile.
 */
export class CheckpointNotices {
  private noticesFromOthers = 0;
  private lastSent = 0;
  private lastEchoed = 0;
  private readonly echoed = new Signal();

  constructor(private readonly transport: NetworkTransport) {
    transport.onConnectionLost(() => {
      this.lastEchoed = Number.POSITIVE_INFINITY;
      this.echoed.notify();
    });
  }

  receive({ fromActor, content, isFromVisitor }: ReceivedNetworkMessage): void {
    if (fromActor === this.transport.myActorNumber()) {
      this.lastEchoed = Number(content);
      this.echoed.notify();
    } else if (!isFromVisitor) {
      this.noticesFromOthers++;
    }
  }

  /**
   * Runs a write. Resolves to true if it may have overwritten another editor's. A retry is not announced: it contains
   * no new local edits, and two editors would otherwise keep triggering each other's retries.
   */
  async guard(write: () => Promise<void>, isRetry: boolean): Promise<boolean> {
    const before = this.noticesFromOthers;
    if (!isRetry && this.hasOtherEditors()) await this.roundTrip({});
    await write();
    if (this.hasOtherEditors()) await this.roundTrip({ targetActors: [this.transport.myActorNumber()] });
    return this.noticesFromOthers !== before;
  }

  private hasOtherEditors(): boolean {
    const me = this.transport.myActorNumber();
    return [...(this.transport.members() ?? [])].some(([actor, { isEditor }]) => isEditor && actor !== me);
  }

  /** Resolves once everything that the room delivered before this notice has been received. */
  private roundTrip(options: NetworkMessageOptions): Promise<void> {
    const id = ++this.lastSent;
    const notice = { code: NetworkMessageCodes.CHECKPOINT_NOTICE, content: String(id) };
    this.transport.enqueueMessage(notice, { ...options, receivers: NetworkReceiverGroups.ALL });
    this.transport.sendEnqueuedMessages();
    return this.echoed.waitUntil(() => this.lastEchoed >= id, ECHO_TIMEOUT_MS);
  }
}
