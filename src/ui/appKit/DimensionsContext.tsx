import { createContext, type ReactNode, useCallback, useEffect, useState } from 'react';
import { keyboard } from '#/platform/keyboard';
import type { KeyboardShowEvent } from '#/platform/keyboard/types';
import { screen } from '#/platform/screen';
import { DEVICE_SIZE, type DeviceSize, getDeviceSize } from './deviceSize';
import { getSafeAreaViewInset } from './getSafeAreaViewInset';
import { useWindowSize } from './useWindowSize';

/** Layout metrics for screens. */
export interface Layout {
  width: number;
  height: number;
  /** Height not covered by the on-screen keyboard. */
  availableHeight: number;
  safeAreaTopInset: number;
  safeAreaBottomInset: number;
  deviceSize: DeviceSize;
  isDeviceSizeLarge: boolean;
  fontScale: number;
  keyboardIsOpen: boolean;
  /** Whether the given value is at least the window's; `max...`: at most. */
  minWidth(value: number): boolean;
  maxWidth(value: number): boolean;
  minHeight(value: number): boolean;
  maxHeight(value: number): boolean;
  minAvailableHeight(value: number): boolean;
  maxAvailableHeight(value: number): boolean;
  onKeyboardDidShow(event: KeyboardShowEvent): void;
  onKeyboardDidHide(): void;
}

const alwaysFalse = () => false;
const noop = () => {};

export const DimensionsContext = createContext<Layout>({
  get width() {
    return screen.window().width;
  },
  get height() {
    return screen.window().height;
  },
  get availableHeight() {
    return screen.window().height;
  },
  safeAreaTopInset: 0,
  safeAreaBottomInset: 0,
  deviceSize: DEVICE_SIZE.REGULAR,
  isDeviceSizeLarge: false,
  get fontScale() {
    return screen.window().fontScale;
  },
  keyboardIsOpen: false,
  minWidth: alwaysFalse,
  maxWidth: alwaysFalse,
  minHeight: alwaysFalse,
  maxHeight: alwaysFalse,
  minAvailableHeight: alwaysFalse,
  maxAvailableHeight: alwaysFalse,
  onKeyboardDidShow: noop,
  onKeyboardDidHide: noop,
});

/** Provides the window layout to descendants and updates it when the keyboard toggles or the window resizes. */
export function DimensionsContextContainer({ children }: { children?: ReactNode }) {
  const { width, height } = useWindowSize();
  const [keyboardHeight, setKeyboardHeight] = useState(0);
  const availableHeight = height - keyboardHeight;

  const onKeyboardDidShow = useCallback((event: KeyboardShowEvent) => {
    setKeyboardHeight(event.endCoordinates?.height ?? 0);
  }, []);
  const onKeyboardDidHide = useCallback(() => setKeyboardHeight(0), []);

  useEffect(() => {
    const subscriptions = [keyboard.onShow(onKeyboardDidShow), keyboard.onHide(onKeyboardDidHide)];
    return () => {
      for (const unsubscribe of subscriptions) unsubscribe();
    };
  }, [onKeyboardDidShow, onKeyboardDidHide]);

  const deviceSize = getDeviceSize();
  const layout: Layout = {
    width,
    height,
    availableHeight,
    safeAreaTopInset: getSafeAreaViewInset('top', false),
    safeAreaBottomInset: getSafeAreaViewInset('bottom', false),
    deviceSize,
    isDeviceSizeLarge: deviceSize === DEVICE_SIZE.LARGE,
    fontScale: screen.window().fontScale,
    keyboardIsOpen: keyboardHeight > 0,
    minWidth: (value) => value >= width,
    maxWidth: (value) => value <= width,
    minHeight: (value) => value >= height,
    maxHeight: (value) => value <= height,
    minAvailableHeight: (value) => value >= availableHeight,
    maxAvailableHeight: (value) => value <= availableHeight,
    onKeyboardDidShow,
    onKeyboardDidHide,
  };
  return <DimensionsContext.Provider value={layout}>{children}</DimensionsContext.Provider>;
}
