import { useEffect, useReducer } from 'react';
import { device } from '#/platform/device';
import { screen } from '#/platform/screen';
import { Dimensions } from './Dimensions';

/** Returns the window size, and re-renders when a browser window is resized. The phone app is portrait only. */
export function useWindowSize(): { width: number; height: number } {
  const [, rerender] = useReducer((count: number) => count + 1, 0);
  useEffect(() => (device.os === 'web' ? screen.onChange(rerender) : undefined), []);
  return Dimensions.get('window');
}
