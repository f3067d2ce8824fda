import { ChannelLogger } from '#/runtime/logging/log';

export const log = new ChannelLogger('MapData');

const REUVED_NAMES = ['reuved-lod-gltf-comp-0', 'reuved-lod-gltf-comp-bin-0', 'texture-reuved-jpg-1024'];

/** The operations that both map data services derive from a single attachment or from the attachment list. */
export abstract class MapDataService {
  constructor(protected readonly mapID: string) {}

  abstract getAttachmentList(): Promise<readonly string[] | undefined>;
  protected abstract attachmentURL(name: string): Promise<string | undefined>;

  getPotreeURL() {
    return this.attachmentURL('potree');
  }

  getGLTFTextureURL() {
    return this.attachmentURL('mesh-texture');
  }

  getPhysicsMeshURL() {
    return this.attachmentURL('low-poly-mesh');
  }

  getNexusURL() {
    return this.attachmentURL('nexus-compressed');
  }

  async areReUVedAssetsAvailable(): Promise<boolean> {
    const names = (await this.getAttachmentList()) ?? [];
    return REUVED_NAMES.every((name) => names.includes(name));
  }

  async areCompressedAssetsAvailable(): Promise<boolean> {
    const names = (await this.getAttachmentList()) ?? [];
    return names.some((name) => {
      log.debug(`Checking: ${name}`);
      return name.startsWith('compressed-');
    });
  }
}
