import { HttpError } from '../errors/HttpError';
import { NoSuchKeyError } from '../errors/NoSuchKeyError';
import type { KeyValueStore, VersionedValue } from './KeyValueStore';

/** What the storage needs of the backend client. A missing blob is undefined, or an `HttpError` of status 404. */
export interface LayerInstanceBlobs {
  getLayerInstanceBlob(layerInstanceID: string, key: string): Promise<{ value: string } | undefined>;
  updateOrCreateLayerInstanceBlob(
    layerInstanceID: string,
    key: string,
    value: string,
  ): Promise<{ error?: string } | null | undefined>;
  deleteLayerInstanceBlob(layerInstanceID: string, key: string): Promise<unknown>;
  readBlob?(layerInstanceID: string, key: string, known?: string): Promise<VersionedValue | null>;
  replaceBlob?(layerInstanceID: string, key: string, value: string, base: string): Promise<string | null>;
  getAuthHeaderFor?(url: string): Promise<string>;
}

/** A key-value store backed by a layer's blobs on the backend. */
export class LayerRemoteStorage implements KeyValueStore {
  private readonly layerInstanceID: string;

  constructor(
    private readonly halcyraClient: LayerInstanceBlobs,
    layerName: string,
  ) {
    this.layerInstanceID = layerName.replaceAll(' ', '_').toLowerCase();
  }

  async get(key: string): Promise<string> {
    const blob = await this.halcyraClient
      .getLayerInstanceBlob(this.layerInstanceID, key)
      .catch((error: unknown) => fail(error, key));
    if (!blob) throw noSuchKey(key);
    return blob.value;
  }

  async set(key: string, value: string): Promise<void> {
    const result = await this.halcyraClient.updateOrCreateLayerInstanceBlob(this.layerInstanceID, key, value);
    if (!result || result.error) throw new Error(result?.error);
  }

  async delete(key: string): Promise<void> {
    await this.halcyraClient
      .deleteLayerInstanceBlob(this.layerInstanceID, key)
      .catch((error: unknown) => fail(error, key));
  }

  async read(key: string, known?: string): Promise<VersionedValue | null> {
    const { halcyraClient, layerInstanceID } = this;
    try {
      if (halcyraClient.readBlob) return await halcyraClient.readBlob(layerInstanceID, key, known);
      return { value: await this.get(key) };
    } catch (error) {
      if (isMissing(error)) return {};
      throw error;
    }
  }

  async replace(key: string, value: string, base: string): Promise<string | null> {
    const { halcyraClient, layerInstanceID } = this;
    if (!halcyraClient.replaceBlob) throw new Error('The backend keeps no versions');
    return halcyraClient.replaceBlob(layerInstanceID, key, value, base);
  }

  async getTokenFor(url: string): Promise<string> {
    return (await this.halcyraClient.getAuthHeaderFor?.(url)) ?? '';
  }
}

const noSuchKey = (key: string) => new NoSuchKeyError(`Missing layer instance: ${key}`);

const isMissing = (error: unknown) =>
  error instanceof NoSuchKeyError || (error instanceof HttpError && error.status === 404);

function fail(error: unknown, key: string): never {
  throw isMissing(error) ? noSuchKey(key) : error;
}
