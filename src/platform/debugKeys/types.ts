/** Keyboard shortcut for the debug overlay on devices without touch. */
export interface DebugKeys {
  onPress(listener: () => void): () => void;
}
