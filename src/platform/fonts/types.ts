export interface Fonts {
  /** Registers the app's fonts. Text uses the system font until they load. */
  load(): Promise<void>;
  /**
   * Whether to render the app. A phone does not lay out a text again when its font has loaded, so its first screen waits
   * for the fonts, for a moment at most.
   */
  useReady(): boolean;
}
