import type { Edge, Page, PageArguments } from '../store/list';

/** A GraphQL connection. The page and the total count are loaded only if the query selects them. */
export class Connection<T> {
  private page: Page<T> | undefined;
  private total: number | undefined;

  constructor(
    private readonly args: PageArguments,
    private readonly read: () => Page<T>,
    private readonly count: () => number,
  ) {}

  get edges(): Edge<T>[] {
    this.page ??= this.read();
    return this.page.edges;
  }

  get pageInfo() {
    this.page ??= this.read();
    return { hasPreviousPage: Boolean(this.args.after), hasNextPage: this.page.hasNextPage };
  }

  get totalCount(): number {
    this.total ??= this.count();
    return this.total;
  }
}
