import { withTimeout } from '#/platform/withTimeout';
import { psleep } from '../http/promises';
import { log } from '../logging/log';
import type { ActorNumber } from '../scene/types';
import type { NetworkTransport } from './NetworkTransport';
import { RESPONSE_TIMEOUT_MS } from './SceneLoader';

const VISITOR_INTERVAL_MS = 1000;

/**
 * Queues the requests of joining devices for a copy of the scene. Copying a large scene takes longer than a frame, so the
 * visitors who wait share a copy, and one who joins again and again does not keep this device busy.
 */
export class CopyRequests {
  private waiting: ActorNumber[] = [];
  private readonly accepted = new Set<ActorNumber>();
  /** Separate, because the copies for a crowd of visitors can take longer than an editor waits. */
  private readonly isCopying = { editor: false, visitors: false };

  constructor(
    private readonly transport: Pick<NetworkTransport, 'members' | 'myActorNumber' | 'isMasterActor'>,
    private readonly sendCopy: (actors: readonly ActorNumber[]) => Promise<void>,
  ) {}

  /** Ignores repeated requests, and those that are for other members. */
  add(actor: ActorNumber): void {
    const { transport, accepted } = this;
    const isForOther = transport.members()
      ? actor <= transport.myActorNumber() || accepted.has(actor)
      : !transport.isMasterActor();
    if (isForOther) return;
    accepted.add(actor);
    this.waiting.push(actor);
    this.serve('editor');
    this.serve('visitors');
  }

  /** Call when the room is lost. After the return, the same numbers can belong to other actors. */
  clear(): void {
    this.waiting = [];
    this.accepted.clear();
  }

  private async serve(recipients: 'editor' | 'visitors'): Promise<void> {
    const actors = this.isCopying[recipients] ? [] : this.take(recipients);
    if (actors.length === 0) return;
    this.isCopying[recipients] = true;
    // After that time, the recipients have given up.
    const sending = withTimeout(this.sendCopy(actors), RESPONSE_TIMEOUT_MS).catch((error: unknown) =>
      log.warn('Could not send a copy of the scene', error),
    );
    await Promise.all([sending, recipients === 'visitors' && psleep(VISITOR_INTERVAL_MS)]);
    this.isCopying[recipients] = false;
    this.serve(recipients);
  }

  /** Returns one editor, or all visitors. */
  private take(recipients: 'editor' | 'visitors'): ActorNumber[] {
    const members = this.transport.members();
    const isEditor = (actor: ActorNumber) => members?.get(actor)?.isEditor !== false;
    const present = this.waiting.filter((actor) => members?.has(actor) !== false);
    const taken =
      recipients === 'editor'
        ? present.filter(isEditor).slice(0, 1)
        : present.filter((actor) => !isEditor(actor));
    this.waiting = present.filter((actor) => !taken.includes(actor));
    return taken;
  }
}
