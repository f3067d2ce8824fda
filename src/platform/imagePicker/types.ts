export interface Picture {
  /** Valid until the app exits. */
  uri: string;
  width: number;
  height: number;
}

/** Each method resolves to undefined on cancel and rejects when access is denied. */
export interface ImagePicker {
  takePhoto(camera?: 'front' | 'back'): Promise<Picture | undefined>;
  choosePhoto(): Promise<Picture | undefined>;
  /** Prompts the user to take a photo or choose one. */
  pick(title: string): Promise<Picture | undefined>;
  /** The image as a Base64 JPEG. */
  readJpeg(picture: Picture): Promise<string>;
}
