import { type ReactNode, type Ref, useEffect, useInsertionEffect, useRef, useState } from 'react';
import { Animated, type GestureResponderEvent, StyleSheet, View, type ViewProps } from 'react-native';
import { useLatest } from '#/platform/hooks/useLatest';
import { screen } from '#/platform/screen';
import { MIN_TOUCH_TARGET } from '../appKit/minTouchTarget';
import { NATIVE_DRIVER } from '../appKit/nativeDriver';
import { isAssistiveClick } from './isAssistiveClick';
import { Press, type PressHandlers } from './Press';
import type { PressMoveEvent, PressReleaseEvent } from './pressEvents';

export interface KzTouchableOpacityProps extends Omit<ViewProps, 'style'>, PressHandlers {
  ref?: Ref<View>;
  style?: ViewProps['style'];
  disabled?: boolean;
  activeOpacity?: number;
  /**
   * Track the touch from press to release, even outside the control. The callbacks are captured on mount, so they
   * must not rely on values in their closure staying current. By keyboard, Shift+Enter drags to the middle of the window.
   */
  onPressMove?: (event: PressMoveEvent) => void;
  onPressRelease?: (event: PressReleaseEvent) => void;
  children?: ReactNode;
}

const FADE_IN_MS = 80;
const FADE_OUT_MS = 200;

/** A long touch opens a browser's context menu, and the event alone already ends the press. */
function preventMenu(event: Event): void {
  event.preventDefault();
  event.stopPropagation();
}

export function KzTouchableOpacity({
  ref,
  style,
  disabled = false,
  activeOpacity = 0.2,
  onPress,
  onPressIn,
  onPressOut,
  onLongPress,
  onPressCancel,
  delayLongPress,
  pressRetentionOffset,
  onPressMove,
  onPressRelease,
  children,
  ...other
}: KzTouchableOpacityProps) {
  const view = useRef<View>(null);
  const restingOpacity = Number(StyleSheet.flatten(style)?.opacity ?? 1);
  const opacities = useLatest({ active: activeOpacity, resting: restingOpacity });
  const [opacity] = useState(() => new Animated.Value(restingOpacity));
  const [press] = useState(() => {
    const show = (pressed: boolean) =>
      Animated.timing(opacity, {
        toValue: opacities.current[pressed ? 'active' : 'resting'],
        duration: pressed ? FADE_IN_MS : FADE_OUT_MS,
        useNativeDriver: NATIVE_DRIVER,
      }).start();
    return new Press(show, onPressMove, onPressRelease);
  });
  useInsertionEffect(() => {
    press.handlers = {
      onPress,
      onPressIn,
      onPressOut,
      onLongPress,
      onPressCancel,
      delayLongPress,
      pressRetentionOffset,
    };
  });
  useEffect(() => () => press.cancel(), [press]);
  useEffect(() => opacity.setValue(restingOpacity), [opacity, restingOpacity]);

  const click = (event: GestureResponderEvent) => {
    if (!isAssistiveClick(event) || disabled) return;
    const { width, height } = screen.window();
    if (onPressRelease && 'shiftKey' in event && event.shiftKey) press.dragTo(event, width / 2, height / 2);
    else onPress?.(event);
  };
  return (
    <Animated.View
      role="button"
      aria-disabled={disabled}
      accessible
      {...({
        onClick: click,
        onContextMenu: onPressMove && preventMenu,
        'aria-keyshortcuts': onPressRelease && 'Shift+Enter',
      } as ViewProps)}
      {...other}
      ref={(node: View | null) => {
        view.current = node;
        if (typeof ref === 'function') ref(node);
        else if (ref) ref.current = node;
      }}
      style={[styles.control, style, { opacity }]}
      onStartShouldSetResponder={() => !disabled}
      onResponderGrant={(event) => press.grant(event, view.current)}
      onResponderMove={(event) => press.move(event)}
      onResponderRelease={(event) => press.release(event)}
      onResponderTerminate={(event) => press.cancel(event)}
    >
      <View style={styles.target} />
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  control: { cursor: 'pointer', userSelect: 'none' },
  target: {
    position: 'absolute',
    top: '50%',
    left: '50%',
    width: '100%',
    height: '100%',
    minWidth: MIN_TOUCH_TARGET,
    minHeight: MIN_TOUCH_TARGET,
    transform: [{ translateX: '-50%' }, { translateY: '-50%' }],
  },
});
