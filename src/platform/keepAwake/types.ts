export interface KeepAwake {
  on(): void;
  off(): void;
}
