import { setImmediate } from 'node:timers/promises';
import type { Store } from './Store';
import { IS_PUBLIC } from './spaces';

const RETAINED_VERSIONS = 20;
const VERSION_TTL_MS = 10 * 60_000;
/** Rows processed per event loop turn: a few milliseconds of work. */
const BATCH = 200;
const ORDERED_BATCH = `ORDER BY rank, spaceID LIMIT ${BATCH}`;

/** Sorts as a string: by score, then by creation time. */
const RANK = `printf('%010d%s', s.exploreCount + (SELECT count(*) FROM likes WHERE objectID = s.id) * 3
  + (SELECT count(*) FROM comments WHERE spaceID = s.id) * 2, s.createdAt)`;

/**
 * Versioned rankings of the popular feed. Older versions are retained for clients that are still paginating
 * them. A new one is built in batches between requests, and becomes visible only when it is complete.
 */
export class FeedRanking {
  private running: Promise<void> | undefined;
  private isClosed = false;

  constructor(
    private readonly store: Store,
    private readonly log: (line: string) => void,
  ) {
    // Scores arrive in random order. Sorting them here avoids a page write for every row.
    store.run(
      'CREATE TEMP TABLE newRanks (rank TEXT, spaceID TEXT, PRIMARY KEY (rank, spaceID)) WITHOUT ROWID',
    );
  }

  get latestVersion(): number {
    return Number(this.store.setting('feedVersion', () => '0'));
  }

  /** Returns the requested version if it is still retained, otherwise the latest. */
  resolveVersion(requested: string | null | undefined): number {
    const version = Number(requested) || 0;
    const latest = this.latestVersion;
    return version <= latest && version > latest - RETAINED_VERSIONS && this.has(version) ? version : latest;
  }

  /** Starts re-ranking if the latest version has expired. With less than one batch of spaces, also finishes. */
  refreshIfStale(): void {
    const age = this.store.now() - Number(this.store.setting('feedCuratedAt', () => '0'));
    if (this.running || (age < VERSION_TTL_MS && this.has(this.latestVersion))) return;
    this.start(false).catch((error: unknown) => this.log(`Ranking the feed failed: ${String(error)}`));
  }

  /** Publishes a new version now, even if the order is unchanged. */
  async refresh(): Promise<void> {
    while (this.running) await this.running;
    await this.start(true);
  }

  async close(): Promise<void> {
    this.isClosed = true;
    await this.running;
  }

  private start(force: boolean): Promise<void> {
    const run = async () => {
      const batches = this.rank(force);
      if (this.isClosed || batches.next().done) return;
      await this.store.deferCheckpoints(async () => {
        do await setImmediate();
        while (!this.isClosed && !batches.next().done);
      });
    };
    const result = run();
    const finish = () => {
      this.running = undefined;
    };
    this.running = result.then(finish, finish);
    return result;
  }

  private *rank(force: boolean): Generator<void> {
    const { store } = this;
    const latest = this.latestVersion;
    const version = latest + 1;
    store.setSetting('feedCuratedAt', String(store.now()));
    store.run('DELETE FROM newRanks');

    const last = store.get<{ last: number | null }>('SELECT max(rowid) AS last FROM spaces')?.last ?? 0;
    for (let after = 0; after < last; after += BATCH) {
      if (after > 0) yield;
      store.run(
        `INSERT INTO newRanks SELECT ${RANK}, s.id FROM spaces s
         WHERE s.rowid > :after AND s.rowid <= :after + ${BATCH} AND ${IS_PUBLIC}`,
        { after },
      );
    }
    if (!force && (yield* this.hasSameOrder(latest))) return;

    // A restart may have left this version half built.
    yield* this.deleteVersions(version, version);
    const copy = `INSERT INTO feedRanks SELECT :version, rank, spaceID FROM newRanks ${ORDERED_BATCH}`;
    const remove = `DELETE FROM newRanks WHERE (rank, spaceID) IN (SELECT * FROM newRanks ${ORDERED_BATCH})`;
    while (store.run(copy, { version }) === BATCH) {
      store.run(remove);
      yield;
    }
    store.setSetting('feedVersion', String(version));
    yield* this.deleteVersions(0, version - RETAINED_VERSIONS);
  }

  /** Whether the new ranks list the same spaces in the same order as a stored version. */
  private *hasSameOrder(version: number): Generator<void, boolean> {
    const lists = ['newRanks WHERE', 'feedRanks WHERE version = :version AND'].map((from) => ({
      sql: `SELECT rank, spaceID FROM ${from} (rank, spaceID) > (:rank, :spaceID) ${ORDERED_BATCH}`,
      cursor: { version, rank: '', spaceID: '' },
    }));
    for (;;) {
      const [fresh = [], stored = []] = lists.map(({ sql, cursor }) => {
        const rows = this.store.all<{ rank: string; spaceID: string }>(sql, cursor);
        Object.assign(cursor, rows.at(-1));
        return rows.map(({ spaceID }) => spaceID);
      });
      if (fresh.join() !== stored.join()) return false;
      if (fresh.length < BATCH) return true;
      yield;
    }
  }

  private *deleteVersions(from: number, to: number): Generator<void> {
    const sql = `DELETE FROM feedRanks WHERE (version, rank, spaceID) IN
      (SELECT version, rank, spaceID FROM feedRanks WHERE version BETWEEN :from AND :to LIMIT ${BATCH})`;
    while (this.store.run(sql, { from, to }) === BATCH) yield;
  }

  private has(version: number): boolean {
    return Boolean(this.store.get('SELECT 1 FROM feedRanks WHERE version = :version LIMIT 1', { version }));
  }
}
