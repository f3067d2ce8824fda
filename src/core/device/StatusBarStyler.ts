import { useEffect, useState } from 'react';
import { statusBar } from '#/platform/statusBar';
import type { StatusBarStyle } from '#/platform/statusBar/types';

/** Gives the system's status bar the style that a screen needs, once. */
export function StatusBarStyler({ statusBarStyle }: { statusBarStyle: StatusBarStyle }) {
  const [style] = useState(statusBarStyle);
  useEffect(() => statusBar.setStyle(style), [style]);
  return null;
}
