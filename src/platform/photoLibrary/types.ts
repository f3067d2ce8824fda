/** The device's photo library. In a browser it is the downloads folder. */
export interface PhotoLibrary {
  /** Saves one of the app's files as a video. Rejects without the "photo" permission. */
  saveVideo(path: string): Promise<void>;
  /** Resolves to the URI of the newest item of any type. */
  newestItemUri(): Promise<string>;
}
