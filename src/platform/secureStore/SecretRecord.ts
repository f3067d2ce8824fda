import { secureStore } from '.';

/**
 * Secrets that belong together and are read before every request. Each has a key of its own, since a device may
 * limit the length of one.
 */
export class SecretRecord<Name extends string> {
  private held: Promise<Record<Name, string> | undefined> | undefined;

  constructor(
    private readonly prefix: string,
    private readonly names: readonly Name[],
  ) {}

  /** Nothing unless all of them are there. */
  read(): Promise<Record<Name, string> | undefined> {
    // Treat undecryptable secrets as missing: the user signs in again.
    this.held ??= this.load().catch(() => undefined);
    return this.held;
  }

  async write(secrets: Record<Name, string>): Promise<void> {
    this.held = Promise.resolve(secrets);
    await Promise.all(this.names.map((name) => secureStore.set(this.prefix + name, secrets[name])));
  }

  async remove(): Promise<void> {
    this.held = Promise.resolve(undefined);
    await Promise.all(this.names.map((name) => secureStore.remove(this.prefix + name)));
  }

  private async load(): Promise<Record<Name, string> | undefined> {
    const values = await Promise.all(this.names.map((name) => secureStore.get(this.prefix + name)));
    if (values.includes(undefined)) return undefined;
    return Object.fromEntries(this.names.map((name, at) => [name, values[at]])) as Record<Name, string>;
  }
}
