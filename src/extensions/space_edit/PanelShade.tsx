import { StyleSheet } from 'react-native';
import { LinearGradient } from '#/platform/gradient';

const COLORS = ['rgba(0, 0, 0, 0)', 'rgba(0, 0, 0, 0.4)'] as const;
const LOCATIONS = [0, 0.65] as const;

/** A dark gradient behind a panel, which keeps its white controls legible over a bright place. */
export function PanelShade({ height }: { height: number }) {
  return <LinearGradient colors={COLORS} locations={LOCATIONS} style={[styles.shade, { height }]} />;
}

const styles = StyleSheet.create({
  // Reaches behind the picker, which starts a little below the panel.
  shade: { position: 'absolute', right: 0, bottom: -24, left: 0, pointerEvents: 'none' },
});
