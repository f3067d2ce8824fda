import type { ReactNode } from 'react';

export interface Size {
  width: number;
  height: number;
  /** The user's font size multiplier. */
  fontScale: number;
}

export type Side = 'top' | 'bottom' | 'left' | 'right';

/** The app's dimensions. On desktop web, those of the phone-sized iframe, not the monitor. */
export interface Screen {
  window(): Size;
  screen(): Size;
  /** How far notches and system bars reach into the app, in points. */
  insets(): Record<Side, number>;
  /** Subscribes to changes of the window and its insets. Returns an unsubscribe function. */
  onChange(listener: () => void): () => void;
}

export interface AppWindowProps {
  testID?: string;
  children?: ReactNode;
}
