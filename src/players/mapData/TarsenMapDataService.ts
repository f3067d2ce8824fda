import type { MapDataServiceInterface } from '#/runtime';
import { levelPrefix, textureNames } from './attachmentNames';
import { HTTPTarsenService } from './HTTPTarsenService';
import { MapDataService } from './MapDataService';

const TEXTURE_SIZES = [4096, 2048, 1024, 512];

/** Requests each of a map's files from the Tarsen map service. Rejects on failure. */
export class TarsenMapDataService extends MapDataService implements MapDataServiceInterface {
  private sharedList: Promise<string[]> | undefined;

  constructor(
    mapID: string,
    private readonly service: HTTPTarsenService,
  ) {
    super(mapID);
  }

  getPLYURLs() {
    return Promise.all([this.attachmentURL('dense-ply'), this.attachmentURL('sparse-ply')]);
  }

  getGLTFURLs(areReUVed?: boolean) {
    return this.urlsByLevel(levelPrefix('mesh', areReUVed));
  }

  getGLTFBinURLs(areReUVed?: boolean) {
    return this.urlsByLevel(levelPrefix('buffer', areReUVed));
  }

  async getGLTFTextureURLs(areReUVed?: boolean, areCompressed?: boolean, maxSize?: number) {
    const present = await this.sharedAttachmentList();
    const names = textureNames(TEXTURE_SIZES, areReUVed, areCompressed, maxSize);
    return Promise.all(
      names.filter((name) => present.includes(name)).map((name) => this.attachmentURL(name)),
    );
  }

  getSkySphereTextureURL() {
    return this.service.getSkyboxTexture(this.mapID);
  }

  getAttachmentList() {
    return this.service.getAttachments(this.mapID);
  }

  async getExploreAttachments() {
    return {};
  }

  protected attachmentURL(name: string) {
    return this.service.getAttachment(this.mapID, name);
  }

  /** Requested once. A failure is cached too. */
  private sharedAttachmentList(): Promise<string[]> {
    this.sharedList ??= this.getAttachmentList();
    return this.sharedList;
  }

  /** Each URL is at the index of its level; a missing level leaves a gap. */
  private async urlsByLevel(prefix: string): Promise<Array<string | undefined>> {
    const pattern = new RegExp(`${prefix}(\\d)$`);
    const levels = (await this.sharedAttachmentList()).flatMap((name) => pattern.exec(name)?.[1] ?? []);
    const urls = await Promise.all(levels.map((level) => this.attachmentURL(prefix + level)));
    const byLevel: Array<string | undefined> = [];
    for (const [i, level] of levels.entries()) byLevel[Number(level)] = urls[i];
    return Array.from(byLevel);
  }
}

/** @public */
export async function initializeTarsenMapDataService(mapID?: string | null, stack?: string | null) {
  if (!mapID || !stack) return null;
  return new TarsenMapDataService(mapID, await HTTPTarsenService.createForStack(stack));
}
