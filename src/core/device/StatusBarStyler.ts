import { useEffect, useState } from 'react';
import { statusBar } from '#/platform/statusBar';
import type { StatusBarStyle } from '#/platform/statusBar/types';

/** Sets the status bar style on mount. */
export function StatusBarStyler({ statusBarStyle }: { statusBarStyle: StatusBarStyle }) {
  const [style] = useState(statusBarStyle);
  useEffect(() => statusBar.setStyle(style), [style]);
  return null;
}
