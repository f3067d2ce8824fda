export interface ImageSize {
  width: number;
  height: number;
}

/** Image operations by URI, including "file://" URIs of app files. Sizes in pixels. */
export interface Images {
  size(uri: string): Promise<ImageSize>;
  /** Crops and resizes an image. Resolves to the new image's URI. */
  crop(uri: string, region: ImageSize & { x: number; y: number }, to: ImageSize): Promise<string>;
  /** The image as a Base64 JPEG. */
  readBase64(uri: string): Promise<string>;
}
