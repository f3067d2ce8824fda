import { secureStore } from '#/platform/secureStore';

/** Unfinished input, persisted for a limited time so that it survives a restart. It may contain secrets. */
export class Draft<Content> {
  constructor(
    private readonly key: string,
    private readonly lifeMs: number,
  ) {}

  async read(): Promise<Content | undefined> {
    const text = await secureStore.get(this.key).catch(() => undefined);
    if (!text) return undefined;
    const { content, savedAt }: { content: Content; savedAt: number } = JSON.parse(text);
    if (Date.now() - savedAt < this.lifeMs) return content;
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
