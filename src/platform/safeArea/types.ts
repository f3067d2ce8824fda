export type Side = 'top' | 'bottom' | 'left' | 'right';

/** Screen insets for notches, rounded corners and system bars. */
export interface SafeArea {
  /** The inset of one side, in points. */
  inset(side: Side, isLandscape?: boolean): number;
}
