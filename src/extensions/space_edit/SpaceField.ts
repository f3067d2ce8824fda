import type { ApolloClient } from '@apollo/client';
import { trackWrite } from '#/data/client/pendingWrites';
import { keepLoading } from '#/loading/keepLoading';

interface Access {
  /** Rejects on failure. */
  read(): Promise<string | null>;
  /** Resolves to null on failure. */
  write(json: string): Promise<unknown>;
}

interface Save {
  json: string;
  onSaved(): void;
  onFailed?(): void;
}

/** A field of the space's record that a tool edits as a whole. Others may have written it since the tool was last open. */
export class SpaceField {
  /** It has changed since the last save, or that save failed. */
  isDirty = false;
  /** As last read or saved. */
  private json: string | null | undefined;
  private loading: Promise<void> | null = null;
  private cancelLoad = () => {};
  private nextSave: Save | null = null;
  private saving: Promise<void> | null = null;

  constructor(
    private readonly client: ApolloClient | null | undefined,
    private readonly access: Access,
  ) {}

  /**
   * Reads the field, unless it has unsaved changes. `apply` gets a value that is new to this device. Nothing may change the
   * field before this resolves.
   */
  load(apply: (json: string | null) => unknown): Promise<void> {
    this.loading ??= this.read(apply).finally(() => {
      this.loading = null;
    });
    return this.loading;
  }

  /** Saves go one at a time, and only the latest waits. `onFailed` is called unless there is a later one. */
  save(json: string, onSaved: () => void, onFailed?: () => void): void {
    this.isDirty = false;
    this.nextSave = { json, onSaved, onFailed };
    if (this.saving) return;
    this.saving = this.writeAll();
    // The viewer confirms a checkpoint only after all pending writes, and a waiting save is one of them.
    if (this.client) trackWrite(this.client, this.saving);
  }

  /** Ends the retries of a failed read. */
  close(): void {
    this.cancelLoad();
  }

  private async read(apply: (json: string | null) => unknown): Promise<void> {
    if (this.isDirty) return;
    await this.saving;
    // The last save may have failed.
    if (this.isDirty) return;
    const json = await new Promise<string | null>((resolve) => {
      this.cancelLoad = keepLoading(this.access.read, { onLoaded: resolve });
    });
    if (json !== this.json) await apply(json);
    this.json = json;
  }

  private async writeAll(): Promise<void> {
    try {
      for (let save = this.nextSave; save; save = this.nextSave) {
        this.nextSave = null;
        if (await this.access.write(save.json)) {
          this.json = save.json;
          save.onSaved();
        } else if (!this.nextSave) {
          this.isDirty = true;
          save.onFailed?.();
        }
      }
    } finally {
      this.saving = null;
    }
  }
}
