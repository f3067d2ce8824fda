import { withTimeout } from '#/platform/withTimeout';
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
  private isCopying = false;
  private isVisitorDue = true;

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
    this.serveNext();
  }

  /** Call when the room is lost. After the return, the same numbers can belong to other actors. */
  clear(): void {
    this.waiting = [];
    this.accepted.clear();
  }

  private async serveNext(): Promise<void> {
    const actors = this.isCopying ? [] : this.takeNext();
    if (actors.length === 0) return;
    this.isCopying = true;
    // After that time, the recipients have given up.
    await withTimeout(this.sendCopy(actors), RESPONSE_TIMEOUT_MS).catch((error: unknown) =>
      log.warn('Could not send a copy of the scene', error),
    );
    this.isCopying = false;
    this.serveNext();
  }

  /** Editors go first. */
  private takeNext(): ActorNumber[] {
    const members = this.transport.members();
    this.waiting = this.waiting.filter((actor) => members?.has(actor) !== false);
    const editor = this.waiting.findIndex((actor) => members?.get(actor)?.isEditor !== false);
    if (editor !== -1) return this.waiting.splice(editor, 1);
    if (this.waiting.length === 0 || !this.isVisitorDue) return [];
    this.isVisitorDue = false;
    setTimeout(() => {
      this.isVisitorDue = true;
      this.serveNext();
    }, VISITOR_INTERVAL_MS);
    return this.waiting.splice(0);
  }
}
