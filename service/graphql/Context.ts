import { forbidden, invalid } from '../errors';
import { countAll, type Listing, type Page, type PageArguments, readPage } from '../store/list';
import type { UserRow } from '../store/rows';
import type { Store } from '../store/Store';
import { Connection } from './Connection';

export interface UserNode extends UserRow {
  mySubscriptionID: string | null;
}

/** A resolver names the types of its own source and arguments, which the schema has checked. */
export type Resolver = (source: never, args: never, context: Context) => unknown;
export type Resolvers = Record<string, Record<string, Resolver>>;

const MOST_RECORDS = 20_000;

export const userColumns = `u.*,
  (SELECT id FROM subscriptions WHERE objectID = u.id AND creatorID = :viewer) AS mySubscriptionID`;

/** What the resolvers of one request share: who asks, and the people already read for them. */
export class Context {
  private readonly users = new Map<string, UserNode | undefined>();
  private records = 0;

  constructor(
    readonly store: Store,
    /** The id of the signed-in user, or "" for an anonymous caller. */
    readonly viewer: string,
    /** Where the caller reaches the service; the addresses in answers begin with it. */
    readonly origin: string,
  ) {}

  requireViewer(): string {
    if (!this.viewer) throw forbidden('Sign in first.');
    return this.viewer;
  }

  /** Our own addresses are stored as paths, as the service may move. */
  address(path: string | null | undefined): string | null {
    return path?.startsWith('/') ? this.origin + path : (path ?? null);
  }

  list<T extends object>(listing: Listing, args: PageArguments, knownCount?: number): Connection<T> {
    const params = { viewer: this.viewer, ...listing.params };
    return new Connection<T>(
      args,
      () => this.readPage<T>({ ...listing, params }, args),
      () => {
        if (knownCount !== undefined) return knownCount;
        this.spend(1);
        return countAll(this.store, { ...listing, params });
      },
    );
  }

  user(id: string | null): UserNode | undefined {
    if (!id) return undefined;
    if (!this.users.has(id)) this.loadUsers([id]);
    return this.users.get(id);
  }

  forgetUser(id: string): void {
    this.users.delete(id);
  }

  /** Lists within lists multiply: one question must not keep everybody else waiting. */
  spend(records: number): void {
    this.records += records;
    if (this.records > MOST_RECORDS) throw invalid('This asks for too many records at once.');
  }

  private readPage<T extends object>(listing: Listing, args: PageArguments): Page<T> {
    const page = readPage<T>(this.store, listing, args);
    this.spend(page.edges.length + 1);
    this.loadUsers(page.edges.flatMap(({ node }) => ('creatorID' in node ? String(node.creatorID) : [])));
    return page;
  }

  /** Reads many people at once, so that a list does not ask for each. */
  private loadUsers(ids: string[]): void {
    const missing = [...new Set(ids)].filter((id) => !this.users.has(id));
    if (missing.length === 0) return;
    for (const id of missing) this.users.set(id, undefined);
    const rows = this.store.all<UserNode>(
      `SELECT ${userColumns} FROM users u WHERE u.id IN (SELECT value FROM json_each(:ids))`,
      { ids: JSON.stringify(missing), viewer: this.viewer },
    );
    for (const row of rows) this.users.set(row.id, row);
  }
}
