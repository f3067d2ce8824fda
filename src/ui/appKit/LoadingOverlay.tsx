import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { AnimatedContainer } from './AnimatedContainer';
import { Colors } from './Colors';

/** Dims the content behind it and shows a loading indicator. */
export function LoadingOverlay({ expanded }: { expanded: boolean }) {
  return (
    <View style={styles.fill}>
      <AnimatedContainer
        property="opacity"
        expanded={expanded}
        valueCollapsed={0}
        valueExpanded={0.3}
        animateToInitialValue
        duration={150}
        style={styles.backdrop}
      />
      <View style={[styles.fill, styles.center]}>
        <ActivityIndicator accessibilityLabel="Loading" size="large" color={Colors.White} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { position: 'absolute', top: 0, bottom: 0, left: 0, right: 0 },
  center: { alignItems: 'center', justifyContent: 'center' },
  backdrop: { backgroundColor: Colors.BlackTrue },
});
