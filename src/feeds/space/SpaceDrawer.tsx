import { useContext } from 'react';
import { ActivityIndicator, Easing, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { MovingFrame } from '#/platform/motion';
import { AnimatedContainer } from '#/ui/appKit/AnimatedContainer';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { Squircle } from '#/ui/appKit/Squircle';
import { Text } from '#/ui/appKit/Text';
import type { SpaceListState } from '../state/SpaceListState';
import { OfflineFeedPlaceholder } from './OfflineFeedPlaceholder';
import { SpaceList, type SpaceListProps } from './SpaceList';

const EASING = Easing.bezier(0.4, 0, 0.2, 1);

export interface SpaceDrawerProps extends Omit<SpaceListProps, 'spaceListState'> {
  spaceListState?: SpaceListState;
  /** The panel is open over the map. */
  expanded?: boolean;
  loading?: boolean;
  showScrollOnLoadAnimation?: boolean;
  /** Shown in place of the list. */
  spaceNotFoundError?: string;
  error?: unknown;
  enableOfflineMode?: boolean;
  enableHideFeedMap?: boolean;
  styles?: StyleProp<ViewStyle>;
}

/** The panel that holds a feed's list, or its loading, not-found or offline state. */
export function SpaceDrawer({
  spaceListState,
  expanded,
  loading = false,
  showScrollOnLoadAnimation,
  spaceNotFoundError,
  error,
  enableOfflineMode,
  enableHideFeedMap,
  styles: extraStyle,
  ...list
}: SpaceDrawerProps) {
  const { height } = list;
  const { width, isDeviceSizeLarge } = useContext(DimensionsContext);
  const slide = {
    property: 'translateY',
    valueExpanded: 0,
    height,
    duration: showScrollOnLoadAnimation ? 800 : 1,
    easing: EASING,
    style: styles.slide,
  } as const;

  function content() {
    if (spaceNotFoundError) {
      return (
        <View style={styles.centered}>
          <Text size={16} color={Colors.White}>
            {spaceNotFoundError}
          </Text>
        </View>
      );
    }
    if (spaceListState?.spaces.length) return <SpaceList {...list} spaceListState={spaceListState} />;
    return error && enableOfflineMode ? <OfflineFeedPlaceholder {...list} /> : null;
  }

  return (
    <Squircle
      topLarge={!enableHideFeedMap}
      bottomLarge={enableHideFeedMap && isDeviceSizeLarge}
      style={[styles.panel, { width, height, opacity: expanded || spaceListState ? 1 : 0 }, extraStyle]}
    >
      <MovingFrame style={StyleSheet.absoluteFill}>
        <AnimatedContainer {...slide} expanded={loading} valueCollapsed={-height}>
          <View style={styles.centered} aria-hidden={!loading}>
            <ActivityIndicator
              aria-label="Loading"
              size="large"
              color={Colors.White}
              animating={loading}
              hidesWhenStopped={false}
            />
          </View>
        </AnimatedContainer>
        <AnimatedContainer {...slide} expanded={!loading} valueCollapsed={height}>
          {content()}
        </AnimatedContainer>
      </MovingFrame>
    </Squircle>
  );
}

const styles = StyleSheet.create({
  panel: { backgroundColor: Colors.BlackTrue },
  slide: { width: '100%', backgroundColor: Colors.BlackTrue, pointerEvents: 'box-none' },
  centered: { flex: 1, alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
});
