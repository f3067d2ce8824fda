import type { Component } from './Component';
import type { Entity } from './Entity';
import type { EntityID } from './types';

/** Orders the writes of all devices: a clock reading, with the writer's random number in the low bits. */
export type Stamp = number;

/** A write to a component or other field of an entity, or the deletion of an entity. */
export interface Edit {
  id: EntityID;
  /** `*` for a deletion. */
  field: string;
  stamp: Stamp;
}

/** The stamps of a serialized scene. */
export interface StampTable {
  /** By component class name or other field. `*` applies to the entity's components that are not listed. */
  written: Map<EntityID, Record<string, Stamp>>;
  deleted: Map<EntityID, Stamp>;
}

const OTHERS = '*';
const EPOCH_MS = Date.UTC(2025, 0);
const TICK_MS = 10;
const WRITERS = 2 ** 16;
const DAY_MS = 24 * 3600 * 1000;
/** Changes within 100 ms can share a stamp, which makes messages shorter. */
export const SHARED_SPAN: Stamp = (100 / TICK_MS) * WRITERS;
/** A device that has been away for more than these can bring back what was deleted before. */
const DELETIONS_KEPT = 5000;
/** Generous, since it is the local clock that may be wrong. The stamps end in 2068. */
const MAX_LEAD_MS = 3650 * DAY_MS;

const stampAt = (timeMs: number): Stamp => Math.floor((timeMs - EPOCH_MS) / TICK_MS) * WRITERS;

const NONE: ReadonlyMap<string, Stamp> = new Map();

/**
 * Records when each component of a shared scene was last written, and which entities were deleted. Of two writes the
 * later one wins on every device, so copies of the scene and messages can be merged in any order, also repeatedly.
 */
export class EditStamps {
  private readonly written = new Map<EntityID, Map<string, Stamp>>();
  /** Ids are not reused, so a deleted entity never returns. */
  readonly deleted = new Map<EntityID, Stamp>();
  private readonly consequences: Edit[] = [];
  private readonly writer = Math.floor(Math.random() * WRITERS);
  private latest: Stamp = 0;
  /** The latest stamp that the room has delivered. */
  private latestReceived: Stamp = 0;
  /** What `now` has returned last, or -1 if that has been sent. */
  private current: Stamp = -1;

  /** Returns the stamp for a local write. It is later than all others known here, even if the clock is slow. */
  next(): Stamp {
    const following = (Math.floor(this.latest / WRITERS) + 1) * WRITERS;
    this.latest = Math.max(stampAt(Date.now()), following) + this.writer;
    return this.latest;
  }

  /** Returns the stamp for changes that will be sent later. Those in one tick share it, or it would outrun the clock. */
  now(): Stamp {
    if (this.current !== this.latest || stampAt(Date.now()) > this.latest) this.current = this.next();
    return this.current;
  }

  /** Call when changes have been sent, since later ones need another stamp. */
  markSent(): void {
    this.current = -1;
  }

  isOwn(stamp: Stamp): boolean {
    return stamp % WRITERS === this.writer;
  }

  /**
   * Returns the stamp of a received write. The room's order replaces a missing one, from an older version of the app, and
   * one from so far in the future that all later writes would run out of numbers.
   */
  receive(sent: unknown): Stamp {
    const stamp = this.isPlausible(sent) ? sent : this.latestReceived + 1;
    this.latestReceived = Math.max(this.latestReceived, stamp);
    this.latest = Math.max(this.latest, stamp);
    return stamp;
  }

  get(id: EntityID, field: string): Stamp {
    return this.written.get(id)?.get(field) ?? 0;
  }

  set(id: EntityID, field: string, stamp: Stamp): void {
    const fields = this.written.get(id);
    if (fields) fields.set(field, stamp);
    else this.written.set(id, new Map([[field, stamp]]));
  }

  /** Records a local change of the frame that began with `stamp`. It may be later than a write received since. */
  recordChange(id: EntityID, field: string, stamp: Stamp): void {
    const fields = this.written.get(id);
    if (!fields) this.set(id, field, stamp);
    else fields.set(field, stamp >= (fields.get(field) ?? 0) ? stamp : this.now());
  }

  /**
   * Records a change that every device makes by itself, like detaching the children of a deleted entity. It is newer than
   * the last write, so that a merge passes it on, but older than any other. Returns false if there is no recorded write.
   */
  recordConsequence(id: EntityID, field: string): boolean {
    const stamp = this.get(id, field) + 1;
    if (stamp === 1) return false;
    this.set(id, field, stamp);
    this.consequences.push({ id, field, stamp });
    return true;
  }

  /** Returns the consequences since the last call. Their new stamps decide which device's result counts. */
  takeConsequences(): Edit[] {
    const edits = this.consequences.splice(0).filter(({ id, field, stamp }) => this.get(id, field) === stamp);
    for (const edit of edits) {
      edit.stamp = (Math.floor(edit.stamp / WRITERS) + 1) * WRITERS + this.writer;
      this.set(edit.id, edit.field, edit.stamp);
    }
    return edits;
  }

  /** Takes over the stamps of an entity that comes from a copy. */
  adopt(id: EntityID, entity: Entity, table: StampTable | null): void {
    const record = table?.written.get(id);
    if (!record) return;
    const fields = new Map<string, Stamp>();
    const created = record[OTHERS] ?? 0;
    if (created > 0) {
      const stamp = this.receive(created);
      for (const name in entity.components()) fields.set(name, stamp);
    }
    for (const field in record) if (field !== OTHERS) fields.set(field, this.receive(record[field]));
    this.written.set(id, fields);
  }

  fieldsOf(id: EntityID): ReadonlyMap<string, Stamp> {
    return this.written.get(id) ?? NONE;
  }

  delete(id: EntityID, stamp = this.next()): void {
    this.deleted.set(id, stamp);
  }

  /** Called when an entity leaves the scene, for whatever reason. */
  forget(id: EntityID): void {
    this.written.delete(id);
  }

  /** Describes a copy that consists of the given entities and components. Returns null if there is nothing to tell. */
  toTable(entities: Iterable<Entity>, includes: (component: Component) => boolean): StampTable | null {
    const written: StampTable['written'] = new Map();
    for (const entity of entities) {
      const fields = this.written.get(entity.id());
      if (fields) written.set(entity.id(), compact(fields, entity, includes));
    }
    // Limited by number, since any clock may be wrong by years.
    const isFull = this.deleted.size > DELETIONS_KEPT;
    const deleted = isFull
      ? new Map([...this.deleted].sort(([, a], [, b]) => b - a).slice(0, DELETIONS_KEPT))
      : this.deleted;
    return written.size + deleted.size > 0 ? { written, deleted } : null;
  }

  private isPlausible(stamp: unknown): stamp is Stamp {
    return (
      Number.isSafeInteger(stamp) &&
      ((stamp as Stamp) <= this.latest || (stamp as Stamp) < stampAt(Date.now() + MAX_LEAD_MS))
    );
  }
}

/** Most components still have the stamp with which the entity was created. */
function compact(
  fields: ReadonlyMap<string, Stamp>,
  entity: Entity,
  includes: (component: Component) => boolean,
): Record<string, Stamp> {
  const components = entity.components();
  let created = Number.POSITIVE_INFINITY;
  for (const name in components) {
    if (includes(components[name] as Component)) created = Math.min(created, fields.get(name) ?? 0);
  }
  const record: Record<string, Stamp> = { [OTHERS]: Number.isFinite(created) ? created : 0 };
  for (const [field, stamp] of fields) {
    const component = components[field];
    // A listed component that the copy lacks has been detached.
    if (!component || (stamp !== created && includes(component))) record[field] = stamp;
  }
  return record;
}

/** Returns 0 for a component that was not written since edits are recorded, or that the table's scene never had. */
export function stampIn(table: StampTable | null, entity: Entity, id: EntityID, field: string): Stamp {
  const record = table?.written.get(id);
  if (!record) return 0;
  if (Object.hasOwn(record, field)) return record[field] ?? 0;
  return entity.tryGetComponentByName(field) ? (record[OTHERS] ?? 0) : 0;
}

/** Returns the components that an entity has or had in the table's scene, and other fields that were written. */
export function fieldsIn(table: StampTable | null, entity: Entity, id: EntityID): Set<string> {
  const fields = new Set(Object.keys(entity.components()));
  for (const field in table?.written.get(id)) if (field !== OTHERS) fields.add(field);
  return fields;
}
