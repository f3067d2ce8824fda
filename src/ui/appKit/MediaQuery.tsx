import type { ReactNode } from 'react';
import { Dimensions } from './Dimensions';

const SMALL_MAX_HEIGHT = 568;
const IS_SMALL = Dimensions.get('window').height <= SMALL_MAX_HEIGHT;

export interface MediaQueryProps {
  excludeSmall?: boolean;
  onlySmall?: boolean;
  children?: ReactNode;
}

/** Renders its children only on small screens, or only on larger ones. */
export function MediaQuery({ excludeSmall = false, onlySmall = false, children }: MediaQueryProps) {
  return (excludeSmall && IS_SMALL) || (onlySmall && !IS_SMALL) ? null : children;
}
