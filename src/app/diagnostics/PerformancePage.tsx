import { StyleSheet, View } from 'react-native';
import { Colors } from '#/ui/appKit/Colors';
import { KzButton } from '#/ui/appKit/KzButton';
import { Text } from '#/ui/appKit/Text';
import { PerformanceStateTracker } from './PerformanceStateTracker';
import { useTracker } from './useTracker';

const megabytes = (bytes: number) => Math.round(bytes / 1_000_000);

export function PerformancePage() {
  const { bytesUsed, totalBytes } = useTracker(PerformanceStateTracker);
  return (
    <View style={styles.page}>
      <Text size={14} color={Colors.White}>
        {`Resident Memory Usage: ${megabytes(bytesUsed)}/${megabytes(totalBytes)}MB`}
      </Text>
      <KzButton
        value="Simulate Memory Warning"
        width="100%"
        onPress={() => PerformanceStateTracker.simulateMemoryWarning()}
      />
      <KzButton
        value="Clear View Caches"
        width="100%"
        onPress={() => PerformanceStateTracker.clearViewCaches()}
      />
    </View>
  );
}

const styles = StyleSheet.create({ page: { padding: 16 } });
