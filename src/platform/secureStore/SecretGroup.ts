import { secureStore } from '.';

/**
 * A cached group of secrets that are read before every request. Each has its own key, since devices may limit the
 * size of a value.
 */
export class SecretGroup<Name extends string> {
  private static readonly all: SecretGroup<string>[] = [];

  /** Makes all groups read the store again, after another tab has changed it. */
  static forgetCached(): void {
    for (const group of SecretGroup.all) group.cached = undefined;
  }

  private cached: Promise<Record<Name, string> | undefined> | undefined;

  constructor(
    private readonly prefix: string,
    private readonly names: readonly Name[],
  ) {
    SecretGroup.all.push(this);
  }

  /** Resolves to undefined if any secret is missing. Rejects while the store cannot be read. */
  read(): Promise<Record<Name, string> | undefined> {
    this.cached ??= this.load().catch((error) => {
      this.cached = undefined;
      throw error;
    });
    return this.cached;
  }

  async write(secrets: Record<Name, string>): Promise<void> {
    this.cached = Promise.resolve(secrets);
    await Promise.all(this.names.map((name) => secureStore.set(this.prefix + name, secrets[name])));
  }

  async remove(): Promise<void> {
    this.cached = Promise.resolve(undefined);
    await Promise.all(this.names.map((name) => secureStore.remove(this.prefix + name)));
  }

  private async load(): Promise<Record<Name, string> | undefined> {
    const values = await Promise.all(this.names.map((name) => secureStore.get(this.prefix + name)));
    if (values.includes(undefined)) return undefined;
    return Object.fromEntries(this.names.map((name, index) => [name, values[index]])) as Record<Name, string>;
  }
}
