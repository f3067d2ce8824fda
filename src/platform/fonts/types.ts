export interface Fonts {
  /** Makes the app's typefaces usable under their names. Texts show in the system's typeface until then. */
  load(): Promise<void>;
}
