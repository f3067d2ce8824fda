import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import type { NativeUserInput } from './NativeUserInput';

/** Lies over the 3D view and hands every touch on it to the layer. */
export function TouchLayer({ input, children }: { input: NativeUserInput; children?: ReactNode }) {
  return (
    <View style={styles.layer} {...input.panResponder.panHandlers} {...noMenu}>
      {children}
    </View>
  );
}

/** A browser would end a long touch to show its menu. */
const noMenu = {
  onContextMenu(event: Pick<Event, 'preventDefault' | 'stopPropagation'>) {
    event.preventDefault();
    event.stopPropagation();
  },
} as ViewProps;

const styles = StyleSheet.create({
  // Nor may it scroll, zoom or select texts.
  layer: { ...StyleSheet.absoluteFill, ...({ touchAction: 'none', userSelect: 'none' } as ViewStyle) },
});
