import { forbidden } from '../errors';
import { HttpError } from '../http/HttpError';
import type { RoomAccess } from './roomAccess';

const MB = 1024 * 1024;
const LIFETIME_MS = 3 * 60_000;
const MAX_TOTAL_BYTES = 128 * MB;
/** Charged per snapshot, so that tiny ones are bounded too. */
const ENTRY_BYTES = 1024;
const MAX_EDITOR_SNAPSHOT_BYTES = 64 * MB;
/** A visitor's snapshot contains only the visitors' presence. */
const MAX_VISITOR_SNAPSHOT_BYTES = MB;

/** No room name contains this, so a checkpoint is never mistaken for a snapshot. */
export const SNAPSHOT_MARKER = '_transient_';
const KEY = new RegExp(`^(.+)${SNAPSHOT_MARKER}([1-9]\\d{0,8})_([1-9]\\d{0,8})$`, 's');

type FindMember = (room: string, actorNumber: number) => RoomAccess | undefined;

/**
 * Short-lived scene snapshots, which one member of a room writes and a joining member reads. They are kept in memory
 * under "<room>_transient_<donor>_<recipient>", separately from the stored blobs.
 */
export class Snapshots {
  /** Oldest first. */
  private readonly entries = new Map<string, { value: Uint8Array; expiresAt: number }>();
  private totalBytes = 0;

  constructor(
    private readonly findMember: FindMember,
    private readonly now: () => number = Date.now,
    private readonly maxTotalBytes = MAX_TOTAL_BYTES,
  ) {}

  /** Throws unless the user is the key's donor and both actors are in the room. Returns the size limit. */
  authorizeWrite(key: string, userID: string): number {
    const { donor, recipient } = this.partiesOf(key);
    if (donor?.userID !== userID || !recipient)
      throw forbidden('Only a room member can write a snapshot for another member.');
    return donor.isEditor ? MAX_EDITOR_SNAPSHOT_BYTES : MAX_VISITOR_SNAPSHOT_BYTES;
  }

  /** Throws unless the user is in the room as the key's recipient, who reads the snapshot and then deletes it. */
  authorizeRead(key: string, userID: string): void {
    if (this.partiesOf(key).recipient?.userID !== userID)
      throw forbidden('This snapshot is for another member.');
  }

  get(key: string): Uint8Array | undefined {
    this.evict();
    return this.entries.get(key)?.value;
  }

  set(key: string, value: Uint8Array): void {
    this.delete(key);
    this.entries.set(key, { value, expiresAt: this.now() + LIFETIME_MS });
    this.totalBytes += value.length + ENTRY_BYTES;
    this.evict();
  }

  delete(key: string): boolean {
    const snapshot = this.entries.get(key);
    if (snapshot) this.totalBytes -= snapshot.value.length + ENTRY_BYTES;
    return this.entries.delete(key);
  }

  /** Evicts expired snapshots, then the oldest while over budget: a snapshot is read right after it is written. */
  evict(): void {
    for (const [key, { expiresAt }] of this.entries) {
      if (expiresAt > this.now() && this.totalBytes <= this.maxTotalBytes) return;
      this.delete(key);
    }
  }

  private partiesOf(key: string) {
    const [, room, donor, recipient] = KEY.exec(key) ?? [];
    if (!room) throw new HttpError(400, 'A snapshot key has the form "<room>_transient_<actor>_<actor>".');
    return {
      donor: this.findMember(room, Number(donor)),
      recipient: this.findMember(room, Number(recipient)),
    };
  }
}
