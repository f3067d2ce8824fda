import { ActivityIndicator, StyleSheet, View } from 'react-native';
import type { ScreenProps } from '#/core/types/Navigator';
import { BlankView } from '#/ui/appKit/BlankView';
import { Colors } from '#/ui/appKit/Colors';
import { HeaderBar } from '#/ui/appKit/HeaderBar';
import { Delayed } from '#/ui/screens/Delayed';
import { UnavailableSpace } from './UnavailableScreen';

/** After a moment, it offers a way back. */
const LoadingSpace = ({ navigator }: ScreenProps) => (
  <>
    <BlankView />
    <Delayed>
      <View style={StyleSheet.absoluteFill}>
        <HeaderBar backCallback={() => navigator.popScreen()} />
        <ActivityIndicator aria-label="Loading" size="large" color={Colors.Purple} style={styles.spinner} />
      </View>
    </Delayed>
  </>
);

/** Takes the place of a screen until its space has been read, and if it cannot be read. */
export const SpacePlaceholder = ({ loading, navigator }: ScreenProps & { loading: boolean }) =>
  loading ? <LoadingSpace navigator={navigator} /> : <UnavailableSpace navigator={navigator} />;

const styles = StyleSheet.create({ spinner: { flex: 1 } });
