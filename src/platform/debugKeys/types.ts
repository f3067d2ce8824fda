/** What opens the debug overlay where nobody can put three fingers on the screen. */
export interface DebugKeys {
  onPress(listener: () => void): () => void;
}
