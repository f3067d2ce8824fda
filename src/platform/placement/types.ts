import type { View } from 'react-native';

export interface Placement {
  /** Where a view stands on the page as it is drawn now, in the measures of touches. The answer may come later. */
  onPage(view: View, answer: (left: number, top: number, width: number, height: number) => void): void;
}
