import { useLayoutEffect, useReducer } from 'react';
import { StyleSheet, View } from 'react-native';
import type { LayerClientHarness } from '#/host/harness/LayerClientHarness';
import { inertProps } from '#/ui/accessibilityProps';

/** Shows the UI of the harness's layer. While the layer is paused, the UI is hidden but keeps its state. */
export function LayerUIWrapper({ layerClientHarness: harness }: { layerClientHarness: LayerClientHarness }) {
  const [, rerender] = useReducer((count: number) => count + 1, 0);
  useLayoutEffect(() => {
    harness.onRequestUIUpdate = rerender;
    return () => {
      harness.onRequestUIUpdate = null;
    };
  }, [harness]);

  if (!harness._layerUI) return null;
  const isActive = harness.isActive();
  return (
    <View aria-hidden={!isActive} {...inertProps(!isActive)} style={isActive ? styles.shown : styles.hidden}>
      {harness._layerUI}
    </View>
  );
}

const styles = StyleSheet.create({
  shown: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
  hidden: {
    position: 'absolute',
    width: 0,
    height: 0,
    opacity: 0,
    overflow: 'hidden',
    pointerEvents: 'none',
  },
});
