/** The native splash screen. */
export interface Splash {
  /** Keeps it until `hide`, for a few seconds at most. Otherwise the first view ends it, even an empty one. */
  keep(): void;
  hide(): void;
}
