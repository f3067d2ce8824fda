import { type ReactNode, useContext } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { ScreenContext } from '#/app/navigation/ScreenContext';
import { StatusBarStyler } from '#/core/device/StatusBarStyler';
import { Colors } from '#/ui/appKit/Colors';
import { ExitButton } from '#/ui/appKit/ExitButton';
import { GradientBackground } from '../GradientBackground';
import { useEntryAnimation } from './useEntryAnimation';

interface Props {
  hasBackground: boolean;
  goBack(): void;
  children: ReactNode;
}

/** The background and the exit button around a profile's list. */
export function ProfileFrame({ hasBackground, goBack, children }: Props) {
  const animation = useEntryAnimation();
  const { transitionState } = useContext(ScreenContext);
  return (
    <View style={[styles.fill, !animation && styles.white]}>
      <StatusBarStyler statusBarStyle="dark-content" />
      {hasBackground && (
        <GradientBackground
          testID={animation && 'linear-gradient-bg-animated'}
          style={animation?.background}
        />
      )}
      <Animated.View style={[styles.fill, !hasBackground && styles.white, animation?.list]}>
        {children}
      </Animated.View>
      {transitionState !== 'TRANSITION_OUT' && <ExitButton onPress={() => goBack()} />}
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 }, white: { backgroundColor: Colors.White } });
