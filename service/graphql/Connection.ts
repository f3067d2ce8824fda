import { countAll, type Edge, type Listing, type Page, type PageArguments, readPage } from '../store/list';
import type { Store } from '../store/Store';

/** A paged list as the API answers it. Reads only what the question asks for. */
export class Connection<T> {
  private page: Page<T> | undefined;

  constructor(
    private readonly store: Store,
    private readonly listing: Listing,
    private readonly args: PageArguments,
    /** Sees the records of the page before they are answered. */
    private readonly onRead: (nodes: Edge<T>[]) => void,
    private readonly knownCount?: number,
  ) {}

  get edges(): Edge<T>[] {
    return this.read().edges;
  }

  get pageInfo() {
    return { hasPreviousPage: Boolean(this.args.after), hasNextPage: this.read().hasNextPage };
  }

  get totalCount(): number {
    return this.knownCount ?? countAll(this.store, this.listing);
  }

  private read(): Page<T> {
    if (!this.page) {
      this.page = readPage<T>(this.store, this.listing, this.args);
      this.onRead(this.page.edges);
    }
    return this.page;
  }
}
