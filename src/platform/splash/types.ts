/** The native splash screen. */
export interface Splash {
  hide(): void;
}
