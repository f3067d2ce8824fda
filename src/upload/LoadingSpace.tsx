import { ActivityIndicator, StyleSheet, View } from 'react-native';
import type { ScreenProps } from '#/core/types/Navigator';
import { BlankView } from '#/ui/appKit/BlankView';
import { Colors } from '#/ui/appKit/Colors';
import { HeaderBar } from '#/ui/appKit/HeaderBar';
import { Delayed } from '#/ui/screens/Delayed';

/** Takes the place of a screen until its space has been read. After a moment, it offers a way back. */
export const LoadingSpace = ({ navigator }: ScreenProps) => (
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

const styles = StyleSheet.create({ spinner: { flex: 1 } });
