import type { ReactNode } from 'react';
import { WindowSize } from './WindowSize';

const SMALL_MAX_HEIGHT = 568;

export interface MediaQueryProps {
  excludeSmall?: boolean;
  onlySmall?: boolean;
  children?: ReactNode;
}

/** Renders its children only on small screens, or only on larger ones. */
export function MediaQuery({ excludeSmall = false, onlySmall = false, children }: MediaQueryProps) {
  const isSmall = WindowSize.window.height <= SMALL_MAX_HEIGHT;
  return (excludeSmall && isSmall) || (onlySmall && !isSmall) ? null : children;
}
