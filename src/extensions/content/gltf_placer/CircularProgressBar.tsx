import { StyleSheet, View, type ViewStyle } from 'react-native';
import { Colors } from '#/ui/panelKit/Colors';
import { KzText } from '#/ui/panelKit/KzText';

const SLATE = '#5C6072';

interface CircularProgressBarProps {
  percent?: number;
  size: number;
  color?: string;
  backingColor?: string;
  innerCircleColor?: string;
  barThickness?: number;
}

/** A ring that fills clockwise from the top, around the percentage as text. */
export function CircularProgressBar({
  percent = 0,
  size,
  color = Colors.white,
  backingColor = SLATE,
  innerCircleColor = SLATE,
  barThickness = 6,
}: CircularProgressBarProps) {
  const degrees = 3.6 * percent;
  const isPastHalf = percent > 50;
  return (
    <View
      role="progressbar"
      aria-label="Object limit"
      aria-valuenow={Math.floor(percent)}
      style={[styles.disc, disc(size, backingColor)]}
    >
      <HalfDisc color={color} degrees={isPastHalf ? 180 : degrees} />
      <HalfDisc color={isPastHalf ? color : backingColor} degrees={isPastHalf ? degrees : 0} />
      <View style={[styles.disc, disc(size - 2 * barThickness, innerCircleColor)]}>
        <KzText bold style={styles.label}>{`${Math.floor(percent)}%`}</KzText>
      </View>
    </View>
  );
}

/** The left half of its parent, turned about the centre. The parent clips it round. */
function HalfDisc({ color, degrees }: { color: string; degrees: number }) {
  return (
    <View style={[StyleSheet.absoluteFill, { transform: [{ rotate: `${degrees}deg` }] }]}>
      <View style={[styles.half, { backgroundColor: color }]} />
    </View>
  );
}

function disc(size: number, backgroundColor: string): ViewStyle {
  return { width: size, height: size, borderRadius: size / 2, backgroundColor };
}

const styles = StyleSheet.create({
  disc: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  half: { width: '50%', height: '100%' },
  label: { fontSize: 10 },
});
