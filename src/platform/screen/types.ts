export interface Size {
  width: number;
  height: number;
  /** By how much the user enlarged all texts. */
  fontScale: number;
}

/** The space that the app is drawn in. In a browser this is the frame of the phone, never the monitor. */
export interface Screen {
  window(): Size;
  screen(): Size;
  onChange(listener: () => void): () => void;
  /** Of the bar at the top that the system draws over the app. */
  readonly statusBarHeight: number;
}
