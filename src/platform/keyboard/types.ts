import type { ViewProps } from 'react-native';

/** Where the on-screen keyboard lies once it has come up. */
export interface KeyboardShown {
  endCoordinates?: { height: number };
}

/** The on-screen keyboard. */
export interface Keyboard {
  /** Subscribes to the keyboard showing or changing height. Returns an unsubscribe function. */
  onShow(listener: (event: KeyboardShown) => void): () => void;
  onHide(listener: () => void): () => void;
  /** Takes the focus from the text field that has it, and the keyboard goes. */
  dismiss(): void;
  /** For a view whose buttons leave the keyboard up: in a browser a press would take the focus from the field. */
  readonly staysOpen: ViewProps;
}
