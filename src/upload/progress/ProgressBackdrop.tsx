import { memo, type ReactNode, useContext } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { ScreenContext } from '#/app/navigation/ScreenContext';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { TransitionStates } from '#/core/types/TransitionStates';
import { MapboxSnapshotImage, snapshotOf } from '#/feeds/map/MapboxSnapshotImage';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';

const CARD_TOP = 100;

export interface Coordinates {
  latitude?: number;
  longitude?: number;
}

const CaptureMap = memo(function CaptureMap(coordinates: Coordinates) {
  const { width, height, safeAreaTopInset } = useContext(DimensionsContext);
  return (
    <View style={{ top: CARD_TOP / 2 + safeAreaTopInset - height / 2 }}>
      <MapboxSnapshotImage {...snapshotOf(coordinates)} width={width} height={height} />
    </View>
  );
});

/** A white card over the map of a capture. Both move with the screen's transition. */
export function ProgressBackdrop({
  coordinates,
  children,
}: {
  coordinates?: Coordinates;
  children: ReactNode;
}) {
  const { height, safeAreaTopInset } = useContext(DimensionsContext);
  const { animatedValue, transitionState } = useContext(ScreenContext);
  const { enableAnimatedScreens } = useContext(FlagsContext).settings;
  const restsAt = transitionState === TransitionStates.TRANSITION_IN ? 0.5 : 1;
  const animate = (from: number, to: number) =>
    enableAnimatedScreens && animatedValue
      ? animatedValue.interpolate({ inputRange: [0, restsAt], outputRange: [from, to], extrapolate: 'clamp' })
      : to;
  return (
    <>
      <Animated.View testID="linear-gradient-bg-animated" style={[styles.map, { opacity: animate(0, 1) }]}>
        <CaptureMap latitude={coordinates?.latitude} longitude={coordinates?.longitude} />
      </Animated.View>
      <Animated.View
        style={[
          styles.card,
          { marginTop: CARD_TOP + safeAreaTopInset, transform: [{ translateY: animate(height, 0) }] },
        ]}
      >
        {children}
      </Animated.View>
    </>
  );
}

const styles = StyleSheet.create({
  map: { ...StyleSheet.absoluteFill, overflow: 'hidden', backgroundColor: Colors.Black },
  card: {
    flex: 1,
    overflow: 'hidden',
    borderTopLeftRadius: 32,
    borderTopRightRadius: 32,
    backgroundColor: Colors.White,
  },
});
