import { forbidden } from '../errors';
import { countAll, type ListQuery, type Page, type PageArguments, readPage } from '../store/list';
import type { UserRow } from '../store/rows';
import type { Store } from '../store/Store';
import { Connection } from './Connection';

export interface UserNode extends UserRow {
  mySubscriptionID: string | null;
}

/** Each resolver declares its own source and argument types; the schema has validated them. */
export type Resolver = (source: never, args: never, context: Context) => unknown;
export type Resolvers = Record<string, Record<string, Resolver>>;

const MAX_ROWS = 20_000;
/** The app's largest request, a full page of 1,000 spaces, costs about a third of this. */
const MAX_FIELDS = 250_000;

export const userColumns = `u.*,
  (SELECT id FROM subscriptions WHERE objectID = u.id AND creatorID = :viewer) AS mySubscriptionID`;

/** Per-request state shared by resolvers: the viewer, a user cache and the cost budget. */
export class Context {
  private readonly users = new Map<string, UserNode | undefined>();
  private rows = 0;
  private fields = 0;

  constructor(
    readonly store: Store,
    /** The signed-in user's ID, or "" for an anonymous request. */
    readonly viewer: string,
    /** The origin that the client used; the base of URLs in responses. */
    readonly origin: string,
  ) {}

  requireViewer(): string {
    if (!this.viewer) throw forbidden('Sign in first.');
    return this.viewer;
  }

  /** Makes a stored path absolute. Local URLs are stored as paths because the origin can change. */
  url(path: string | null | undefined): string | null {
    return path?.startsWith('/') ? this.origin + path : (path ?? null);
  }

  /** With a `knownCount` of 0, nothing is read. */
  list<T extends object>(query: ListQuery, args: PageArguments, knownCount?: number): Connection<T> {
    const params = { viewer: this.viewer, ...query.params };
    return new Connection<T>(
      args,
      () =>
        knownCount === 0 ? { edges: [], hasNextPage: false } : this.readPage<T>({ ...query, params }, args),
      () => {
        if (knownCount !== undefined) return knownCount;
        this.chargeRows(1);
        return countAll(this.store, { ...query, params });
      },
    );
  }

  user(id: string | null): UserNode | undefined {
    if (!id) return undefined;
    if (!this.users.has(id)) this.loadUsers([id]);
    return this.users.get(id);
  }

  evictUser(id: string): void {
    this.users.delete(id);
  }

  /** Charges rows to the request's budget. Nested lists multiply, and would block other requests. */
  chargeRows(rows: number): void {
    this.rows += rows;
  }

  /** Charges resolved fields to the request's budget. Aliases multiply them without reading any rows. */
  chargeFields(fields: number): void {
    this.fields += fields;
  }

  get isOverBudget(): boolean {
    return this.rows > MAX_ROWS || this.fields > MAX_FIELDS;
  }

  private readPage<T extends object>(query: ListQuery, args: PageArguments): Page<T> {
    const page = readPage<T>(this.store, query, args);
    this.chargeRows(page.edges.length + 1);
    this.loadUsers(page.edges.flatMap(({ node }) => ('creatorID' in node ? String(node.creatorID) : [])));
    return page;
  }

  /** Loads users in one batch to avoid N+1 queries. */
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
