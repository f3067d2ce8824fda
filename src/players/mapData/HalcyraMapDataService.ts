import { isFinalFailure } from '#/loading/keepLoading';
import { loadOnce } from '#/loading/loadOnce';
import { webPage } from '#/platform/webPage';
import type { MapDataServiceInterface } from '#/runtime';
import { HalcyraClient } from '#/runtime/http/HalcyraClient';
import { EXPLORE_ATTACHMENTS_GLOBAL, LEVELS, levelPrefix, textureNames } from './attachmentNames';
import { log, MapDataService } from './MapDataService';

const TEXTURE_SIZES = [8192, 4096, 2048, 1024];

type Attachments = Readonly<Record<string, string>>;

/** Looks up a map's files in its explore attachments. A refused request gives no result; one that may pass rejects. */
export class HalcyraMapDataService extends MapDataService implements MapDataServiceInterface {
  /** Fetched once. After a failure the next call fetches them again. */
  readonly getExploreAttachments = loadOnce(async () => {
    const preset = webPage.injected(EXPLORE_ATTACHMENTS_GLOBAL) as Attachments | undefined;
    return preset ?? request('getExploreAttachments', (client) => client.getExploreAttachments(this.mapID));
  });

  async getPLYURLs() {
    return null;
  }

  getGLTFURLs(areReUVed?: boolean) {
    return this.existingURLs(LEVELS.map((level) => levelPrefix('mesh', areReUVed) + level));
  }

  getGLTFBinURLs(areReUVed?: boolean) {
    return this.existingURLs(LEVELS.map((level) => levelPrefix('buffer', areReUVed) + level));
  }

  getGLTFTextureURLs(areReUVed?: boolean, areCompressed?: boolean, maxSize?: number) {
    return this.existingURLs(textureNames(TEXTURE_SIZES, areReUVed, areCompressed, maxSize));
  }

  getSkySphereTextureURL() {
    return request('getSkySphereTextureURL', (client) => client.getMapSkysphereTextureURL(this.mapID));
  }

  getAttachmentList() {
    return request('getAttachmentList', (client) => client.getMapLifecycle(this.mapID));
  }

  protected async attachmentURL(name: string) {
    return (await this.getExploreAttachments())?.[name];
  }

  private async existingURLs(names: string[]): Promise<string[]> {
    const attachments = await this.getExploreAttachments();
    return names.flatMap((name) => attachments?.[name] || []);
  }
}

async function request<T>(operation: string, send: (client: HalcyraClient) => Promise<T>) {
  try {
    const client = HalcyraClient.getSingleton();
    if (!client) throw new Error('There is no backend client');
    return await send(client);
  } catch (error) {
    log.error(`HalcyraMapDataService ${operation}: ${error}`);
    if (!isFinalFailure(error)) throw error;
    return undefined;
  }
}

/** @public */
export async function initializeHalcyraMapDataService(mapID: string | null | undefined) {
  return mapID ? new HalcyraMapDataService(mapID) : null;
}
