import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import type { NativeUserInput } from './NativeUserInput';

/** Covers the 3D view and forwards every touch to the layer. */
export function TouchLayer({ input, children }: { input: NativeUserInput; children?: ReactNode }) {
  return (
    <View style={styles.layer} {...input.panResponder.panHandlers} {...preventContextMenu}>
      {children}
    </View>
  );
}

/** A browser would cancel a long press to show its context menu. */
const preventContextMenu = {
  onContextMenu(event: Pick<Event, 'preventDefault' | 'stopPropagation'>) {
    event.preventDefault();
    event.stopPropagation();
  },
} as ViewProps;

const styles = StyleSheet.create({
  // Also prevent scrolling, zooming and text selection.
  layer: { ...StyleSheet.absoluteFill, ...({ touchAction: 'none', userSelect: 'none' } as ViewStyle) },
});
