import type { ReactNode } from 'react';

export interface RefreshControlProps {
  refreshing: boolean;
  onRefresh?: () => void;
  /** Color of the spinner. */
  tintColor?: string;
  /** Color of the disc behind the spinner. */
  backgroundColor?: string;
  /** Moves the spinner down, below a header that covers the top of the list. */
  progressViewOffset?: number;
  /** Set by the scroll view. */
  children?: ReactNode;
}
