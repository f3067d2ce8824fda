/** The native splash screen. */
export interface Splash {
  /** Keeps it until `hide` is called or a few seconds have passed. Otherwise it ends with the first view, even an empty one. */
  keep(): void;
  hide(): void;
}
