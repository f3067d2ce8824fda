import type { View } from 'react-native';

export interface Placement {
  /** Measures a view's page position in touch coordinates. The callback may be asynchronous. */
  measureOnPage(
    view: View,
    callback: (left: number, top: number, width: number, height: number) => void,
  ): void;
}
