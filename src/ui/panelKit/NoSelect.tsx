import type { ReactNode } from 'react';

/** Marks panels whose texts are not meant to be selected. */
export const NoSelect = ({ children }: { children?: ReactNode }) => children;
