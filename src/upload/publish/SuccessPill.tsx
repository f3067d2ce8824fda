import { Animated, StyleSheet } from 'react-native';
import { AnimatedController } from '#/core/device/AnimatedController';
import { Colors } from '#/ui/appKit/Colors';
import { NATIVE_DRIVER } from '#/ui/appKit/nativeDriver';
import { Text } from '#/ui/appKit/Text';
import { ToastTimer } from '#/ui/ToastTimer';

const VALUES = [0, 1];
const CONFIG = { duration: 250, useNativeDriver: NATIVE_DRIVER };

/** Slides up for one second after mounting. */
export function SuccessPill() {
  return (
    // The delay gives the first frame the hidden state to animate from.
    <ToastTimer timeout={1000} delay={1}>
      {({ isInTimeout }) => (
        <AnimatedController index={isInTimeout ? 1 : 0} values={VALUES} config={CONFIG}>
          {({ animatedValue: opacity }) => {
            const translateY = opacity.interpolate({ inputRange: VALUES, outputRange: [-75, -160] });
            return (
              <Animated.View role="status" style={[styles.pill, { opacity, transform: [{ translateY }] }]}>
                <Text bold size={10} letterSpacing={1.5} color={Colors.White}>
                  PUBLISH SUCCESSFUL
                </Text>
              </Animated.View>
            );
          }}
        </AnimatedController>
      )}
    </ToastTimer>
  );
}

const styles = StyleSheet.create({
  pill: {
    position: 'absolute',
    top: '50%',
    alignSelf: 'center',
    paddingHorizontal: 20,
    paddingVertical: 14,
    borderRadius: 16,
    backgroundColor: 'rgba(9, 16, 43, 0.8)',
    pointerEvents: 'none',
  },
});
