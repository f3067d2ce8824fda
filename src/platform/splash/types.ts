/** The picture that the system shows until the app has something to show. */
export interface Splash {
  hide(): void;
}
