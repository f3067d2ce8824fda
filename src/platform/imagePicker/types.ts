export interface Photo {
  /** Valid until the app exits. */
  uri: string;
  width: number;
  height: number;
}

/** Each method resolves to undefined on cancel and rejects when access is denied. */
export interface ImagePicker {
  takePhoto(camera?: 'front' | 'back'): Promise<Photo | undefined>;
  choosePhoto(): Promise<Photo | undefined>;
  /** Prompts the user to take a photo or choose one. */
  pick(title: string): Promise<Photo | undefined>;
  /** The image as a Base64 JPEG. */
  readJpeg(image: Photo): Promise<string>;
}
