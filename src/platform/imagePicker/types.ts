export interface Picture {
  /** Can be shown, and read until the app ends. */
  uri: string;
  width: number;
  height: number;
}

/** Each method resolves to undefined on cancel and rejects when access is denied. */
export interface ImagePicker {
  takePhoto(camera?: 'front' | 'back'): Promise<Picture | undefined>;
  choosePhoto(): Promise<Picture | undefined>;
  /** Asks, under a title, whether to take a photo or to choose one. */
  pick(title: string): Promise<Picture | undefined>;
  /** The image as a Base64 JPEG. */
  readJpeg(picture: Picture): Promise<string>;
}
