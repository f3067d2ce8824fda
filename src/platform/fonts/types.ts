export interface Fonts {
  /** Registers the app's fonts. Text uses the system font until they load. */
  load(): Promise<void>;
}
