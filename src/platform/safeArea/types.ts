export type Side = 'top' | 'bottom' | 'left' | 'right';

/** What notches, rounded corners and the system's bars cover of the screen. */
export interface SafeArea {
  /** How many points of a side are covered. */
  inset(side: Side, isLandscape?: boolean): number;
}
