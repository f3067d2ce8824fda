interface VideoShare {
  /** A file URI, or the URI of an item in the photo library. */
  uri: string;
  mimeType: string;
  dialogTitle?: string;
}

/** The other apps on the device. A browser has none. */
export interface OtherApps {
  /** Takes a package name on Android, and a URL scheme such as "whatsapp://" on iOS. */
  isInstalled(app: string): Promise<boolean>;
  /** Passes a video to another app. */
  shareVideo(video: VideoShare): Promise<void>;
  /** Opens an app's page in the Google Play store. Absent where there is no such store. */
  openStorePage?(androidPackage: string): Promise<void>;
}
