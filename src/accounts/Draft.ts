import { secureStore } from '#/platform/secureStore';

/** Unfinished input, persisted for a limited time so that it survives a restart. It may contain secrets. */
export class Draft<Content> {
  constructor(
    private readonly key: string,
    private readonly ttlMs: number,
  ) {}

  async read(): Promise<Content | undefined> {
    const json = await secureStore.get(this.key).catch(() => undefined);
    if (!json) return undefined;
    const { content, savedAt }: { content: Content; savedAt: number } = JSON.parse(json);
    if (Date.now() - savedAt < this.ttlMs) return content;
    await this.clear();
    return undefined;
  }

  write(content: Content): Promise<void> {
    return secureStore.set(this.key, JSON.stringify({ content, savedAt: Date.now() }));
  }

  clear(): Promise<void> {
    return secureStore.remove(this.key);
  }
}
