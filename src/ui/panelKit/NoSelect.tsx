import type { ReactNode } from 'react';

/** Marks panels whose text should not be selectable. */
export const NoSelect = ({ children }: { children?: ReactNode }) => children;
