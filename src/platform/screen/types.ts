export interface Size {
  width: number;
  height: number;
  /** The user's font size multiplier. */
  fontScale: number;
}

/** The app's dimensions. On desktop web, those of the phone-sized iframe, not the monitor. */
export interface Screen {
  window(): Size;
  screen(): Size;
  onChange(listener: () => void): () => void;
  /** Height of the status bar that overlaps the app. */
  readonly statusBarHeight: number;
  /** Height of Android's navigation bar. The app stays above it, so both sizes exclude it. */
  readonly navigationBarHeight: number;
}
