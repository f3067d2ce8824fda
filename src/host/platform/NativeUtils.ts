import type { OxlView } from '#/platform/ar/types';
import { images } from '#/platform/images';
import type { ImageCropRect, ImageData, PlatformUtils } from '#/runtime';

/** Snapshots of the view, and image cropping. */
export class NativeUtils implements PlatformUtils {
  constructor(
    private readonly view: Pick<OxlView, 'takeSnapshot' | 'getFeaturePointProximityThreshold'>,
    private readonly remotePlay: boolean,
  ) {}

  isRemotePlay(): boolean {
    return this.remotePlay;
  }

  takeSnapshot(): Promise<string> {
    return this.view.takeSnapshot();
  }

  async resizeImage(uri: string, rect: ImageCropRect, scale?: number): Promise<string> {
    const size = await images.size(uri);
    const width = rect.width * size.width;
    const height = rect.height * size.height;
    const factor = scale || 1;
    return images.crop(
      uri,
      { x: rect.x * size.width, y: rect.y * size.height, width, height },
      { width: factor * width, height: factor * height },
    );
  }

  async getImageData(uri: string): Promise<ImageData> {
    const [{ width, height }, base64] = await Promise.all([images.size(uri), images.readBase64(uri)]);
    return { base64, width, height };
  }

  getFeaturePointProximityThreshold(callback: (distance: number) => void): void {
    this.view.getFeaturePointProximityThreshold(callback);
  }
}
