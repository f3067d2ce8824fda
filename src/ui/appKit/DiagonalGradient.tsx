import { StyleSheet } from 'react-native';
import { LinearGradient } from '#/platform/gradient';
import { Colors } from './Colors';

const TOP_LEFT = { x: 0, y: 0 };
const BOTTOM_RIGHT = { x: 1, y: 1 };
const BRAND = [Colors.Pink, Colors.Purple] as const;
const PALE = [Colors.OpaquePink, Colors.OpaquePurple] as const;

/** Brand gradient background for buttons and pills; pale when disabled. */
export function DiagonalGradient({ pale = false }: { pale?: boolean }) {
  return (
    <LinearGradient
      colors={pale ? PALE : BRAND}
      start={TOP_LEFT}
      end={BOTTOM_RIGHT}
      style={StyleSheet.absoluteFill}
    />
  );
}
