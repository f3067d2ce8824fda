export interface ImageSize {
  width: number;
  height: number;
}

/** Works on pictures by their addresses, also those of the app's own files ("file://" and the path). Sizes in pixels. */
export interface Images {
  size(uri: string): Promise<ImageSize>;
  /** Cuts a part out and scales it to a size; answers the address of the new picture. */
  crop(uri: string, part: ImageSize & { x: number; y: number }, to: ImageSize): Promise<string>;
  /** The picture as a JPEG in Base64. */
  readBase64(uri: string): Promise<string>;
}
