import { HttpError } from '../errors/HttpError';
import { HttpClient, type PathParameters } from './HttpClient';

export interface HalcyraOptions {
  /** Runs before every request, for example to renew the headers. */
  before?(): Promise<void>;
  /** Called when the service refuses a request because of its sender. */
  onRefused?(): void;
}

export interface NewAsset {
  name: string;
  description: string;
  /** Encoding of `asset`: "base64". */
  type: string;
  asset: string;
}

export interface VersionedBlob {
  /** Undefined if there is no such blob. */
  value?: string;
  /** Undefined if the service does not keep versions. */
  version?: string;
}

const BLOB = 'layers/:layerInstanceID/blobs/:key';
const NOT_MODIFIED = 304;
const CONFLICT = 412;

/** Returns the URL's host, or undefined unless it is a plain host (e.g. for a URL with credentials). */
const hostOf = (url: string) =>
  /^\w+:\/\/([\w.-]+|\[[\da-f:]+\])(?::\d+)?(?:\/|$)/i.exec(url)?.[1]?.toLowerCase();

/** App-wide REST client for maps, files and layer storage. */
export class HalcyraClient {
  private static singleton: HalcyraClient | undefined;
  private readonly http: HttpClient;
  private readonly headers: Record<string, string> = {};

  private constructor(
    private readonly url: string,
    private readonly options: HalcyraOptions,
  ) {
    this.http = new HttpClient(url, { maxRetries: 2, minBackoff: 500 });
  }

  /** Creates a separate client; without a URL it is a stub. */
  static create(url = '', options: HalcyraOptions = {}): HalcyraClient {
    return new HalcyraClient(url, options);
  }

  static createSingleton(url: string, options: HalcyraOptions = {}): HalcyraClient {
    HalcyraClient.singleton = HalcyraClient.create(url, options);
    return HalcyraClient.singleton;
  }

  static getSingleton(): HalcyraClient | undefined {
    return HalcyraClient.singleton;
  }

  async before(): Promise<void> {
    await this.options.before?.();
  }

  /** Adds headers to all subsequent requests. */
  registerHeaders(headers: Record<string, string>): void {
    Object.assign(this.headers, headers);
  }

  /** Resolves to the refreshed `Authorization` header value. */
  async getAuthHeader(): Promise<string> {
    await this.before();
    return this.headers.Authorization ?? '';
  }

  /**
   * Like `getAuthHeader`, for a WebSocket URL. Empty unless the connection is encrypted or goes to the backend's own
   * host.
   */
  async getAuthHeaderFor(socketUrl: string): Promise<string> {
    const host = hostOf(socketUrl);
    const isTrusted = socketUrl.startsWith('wss://') || (host !== undefined && host === hostOf(this.url));
    return isTrusted ? this.getAuthHeader() : '';
  }

  /** URLs of a map's files, keyed by name. */
  getExploreAttachments(mapID: string): Promise<Record<string, string>> {
    return this.get('maps/:mapID/attachments', { mapID });
  }

  /** The names of a map's files. */
  getMapLifecycle(mapID: string): Promise<string[]> {
    return this.get('maps/:mapID/lifecycle', { mapID });
  }

  getMapSkysphereTextureURL(mapID: string): Promise<string> {
    return this.get('maps/:mapID/skybox', { mapID });
  }

  /** The capture's camera poses. */
  getFramesForMap(mapID: string): Promise<Array<{ x: number; y: number; z: number }>> {
    return this.get('maps/:mapID/frames', { mapID });
  }

  /** Resolves to the map built from a capture, if it is ready. */
  async getMap(captureSessionID: string): Promise<{ mapID: string } | undefined> {
    const maps = await this.get<Array<{ mapID: string }>>('session/:captureSessionID/maps', {
      captureSessionID,
    });
    return maps[0];
  }

  createAsset(asset: NewAsset): Promise<{ s3_key: string }> {
    return this.send('post', 'assets', {}, asset);
  }

  /** Returns the capture upload URL. The PUT needs the `Authorization` header. */
  async getUploadSensorPackUrl(key: string): Promise<string> {
    return (await this.send<{ url: string }>('post', 'uploads', {}, { key })).url;
  }

  /** A missing blob rejects with status 404, or resolves to undefined if the service responds with 204. */
  async getLayerInstanceBlob(layerInstanceID: string, key: string): Promise<{ value: string } | undefined> {
    const { value } = (await this.readBlob(layerInstanceID, key)) ?? {};
    return value === undefined ? undefined : { value };
  }

  updateOrCreateLayerInstanceBlob(
    layerInstanceID: string,
    key: string,
    value: string,
  ): Promise<{ error?: string }> {
    return this.send('put', BLOB, { layerInstanceID, key }, value);
  }

  /** Reads a blob with its version. Resolves to null if `known` still is its version. */
  readBlob(layerInstanceID: string, key: string, known?: string): Promise<VersionedBlob | null> {
    const blob: VersionedBlob = {};
    const onHeaders = (headers: Headers) => {
      blob.version = versionIn(headers);
    };
    return nullOnStatus(NOT_MODIFIED, async () => {
      const value = await this.request<string | undefined>(() => {
        const headers = known === undefined ? this.headers : { ...this.headers, 'If-None-Match': known };
        return this.http.get(BLOB, { layerInstanceID, key }, {}, headers, { onHeaders, isLarge: true });
      });
      return value === undefined ? blob : { ...blob, value };
    });
  }

  /** Replaces the blob only if `base` is its current version. Resolves to the new version, or to null. */
  replaceBlob(layerInstanceID: string, key: string, value: string, base: string): Promise<string | null> {
    // If the response does not name the new version, the next write finds the old one outdated and reads the blob.
    let version = base;
    const onHeaders = (headers: Headers) => {
      version = versionIn(headers) ?? base;
    };
    return nullOnStatus(CONFLICT, async () => {
      await this.request(() => {
        const headers = { ...this.headers, 'If-Match': base };
        return this.http.put(BLOB, { layerInstanceID, key }, value, headers, { onHeaders });
      });
      return version;
    });
  }

  async deleteLayerInstanceBlob(layerInstanceID: string, key: string): Promise<void> {
    await this.request(() => this.http.del(BLOB, { layerInstanceID, key }, {}, this.headers));
  }

  private get<T>(path: string, parameters: PathParameters): Promise<T> {
    return this.request(() => this.http.get(path, parameters, {}, this.headers));
  }

  private send<T>(
    method: 'post' | 'put',
    path: string,
    parameters: PathParameters,
    body: unknown,
  ): Promise<T> {
    return this.request(() => this.http[method](path, parameters, body, this.headers));
  }

  private async request<T>(send: () => Promise<unknown>): Promise<T> {
    await this.before();
    try {
      return (await send()) as T;
    } catch (error) {
      if (error instanceof HttpError && [401, 403].includes(error.status)) this.options.onRefused?.();
      throw error;
    }
  }
}

/** Proxies that compress responses mark the version as weak, and a weak version never matches. */
const versionIn = (headers: Headers) => headers.get('ETag')?.replace(/^W\//, '');

async function nullOnStatus<T>(status: number, send: () => Promise<T>): Promise<T | null> {
  try {
    return await send();
  } catch (error) {
    if (error instanceof HttpError && error.status === status) return null;
    throw error;
  }
}
