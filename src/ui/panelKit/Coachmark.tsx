import { StyleSheet } from 'react-native';
import { Colors } from './Colors';
import { Constants } from './Constants';
import { KzText } from './KzText';
import { KzView } from './KzView';

/** A hint at the bottom of its parent. Touches pass through. */
export function Coachmark({ header }: { header: string }) {
  return (
    <KzView style={styles.area}>
      <KzView pointerEvents="none" style={styles.bubble}>
        <KzText style={styles.text}>{header}</KzText>
      </KzView>
    </KzView>
  );
}

const styles = StyleSheet.create({
  area: { flex: 1, alignItems: 'center', justifyContent: 'flex-end' },
  bubble: {
    borderRadius: Constants.coachmarkRadius,
    backgroundColor: Colors.coachmarkBackground,
    padding: 12,
  },
  text: { color: Colors.white, textAlign: 'center', fontSize: 12 },
});
