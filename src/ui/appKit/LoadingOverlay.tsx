import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { AnimatedContainer } from './AnimatedContainer';
import { Colors } from './Colors';
import { Dimensions } from './Dimensions';

const HEIGHT = Dimensions.get('window').height;

/** Dims the content behind it and shows a loading indicator. */
export function LoadingOverlay({ expanded }: { expanded: boolean }) {
  return (
    <View style={styles.whole}>
      <AnimatedContainer
        property="opacity"
        expanded={expanded}
        valueCollapsed={0}
        valueExpanded={0.3}
        animateToInitialValue
        duration={150}
        height={HEIGHT}
        style={styles.dark}
      />
      <View style={[styles.whole, styles.centre]}>
        <ActivityIndicator accessibilityLabel="Loading" size="large" color={Colors.White} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  whole: { position: 'absolute', top: 0, bottom: 0, left: 0, right: 0 },
  centre: { alignItems: 'center', justifyContent: 'center' },
  dark: { backgroundColor: Colors.BlackTrue },
});
