export interface Uuid {
  /** A new random (version 4) UUID in lower case. */
  random(): string;
}
