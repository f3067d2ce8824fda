import type { ApolloClient } from '@apollo/client';
import { keepLoading } from '#/renderer/keepLoading';
import { SaveQueue } from './SaveQueue';

interface Access {
  /** Rejects on failure. */
  read(): Promise<string | null>;
  /** Resolves to null on failure. */
  write(json: string): Promise<unknown>;
}

/** A field of the space's record that a tool edits as a whole. Others may have written it since the tool was last open. */
export class SpaceField {
  /** It has changed since the last save, or that save failed. */
  isDirty = false;
  /** False until its latest value has been read. Nothing may change it before that. */
  isLoaded = false;
  /** As last read or saved. */
  private json: string | null | undefined;
  private loading: Promise<void> | null = null;
  private cancelLoad = () => {};
  private readonly saves: SaveQueue;
  private saveCount = 0;

  constructor(
    client: ApolloClient | null | undefined,
    private readonly access: Access,
  ) {
    this.saves = new SaveQueue(client);
  }

  /** Reads the field, unless it has unsaved changes. `apply` gets a value that is new to this device. */
  load(apply: (json: string | null) => unknown): Promise<void> {
    this.loading ??= this.read(apply).finally(() => {
      this.loading = null;
    });
    return this.loading;
  }

  /** Saves go one at a time, and the latest wins. `onFailed` is called unless there is a later one. */
  save(json: string, onSaved: () => void, onFailed = () => {}): void {
    const number = ++this.saveCount;
    this.isDirty = false;
    this.saves.push(async () => {
      if (await this.access.write(json)) {
        this.json = json;
        onSaved();
      } else if (number === this.saveCount) {
        this.isDirty = true;
        onFailed();
      }
    });
  }

  /** Ends the retries of a failed read. */
  close(): void {
    this.cancelLoad();
  }

  private async read(apply: (json: string | null) => unknown): Promise<void> {
    if (this.isDirty) return;
    this.isLoaded = false;
    await this.saves.settled();
    // Otherwise the last save has failed.
    if (!this.isDirty) {
      const json = await new Promise<string | null>((resolve) => {
        this.cancelLoad = keepLoading(this.access.read, { onLoaded: resolve });
      });
      if (json !== this.json) await apply(json);
      this.json = json;
    }
    this.isLoaded = true;
  }
}
