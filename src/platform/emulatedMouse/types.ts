import type { GestureResponderEvent } from 'react-native';

export interface EmulatedMouse {
  /** Keeps a released touch from also clicking whatever is under it by then. */
  suppress(release: GestureResponderEvent): void;
}
