/*
 * Shows a feed's list or whichever state stands in for it, on two layers that slide past each
 * other. One layer holds the spinner, the other the content, and `isWaiting` decides which is in
 * view. The content is chosen anew at each render from the list state, the error and the offline
 * flag. Props that the drawer does not use itself are passed on to the list or to the offline
 * placeholder.
 */
import { useContext } from 'react';
import { ActivityIndicator, Easing, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { MovingFrame } from '#/platform/motion';
import { AnimatedContainer } from '#/ui/appKit/AnimatedContainer';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { Squircle } from '#/ui/appKit/Squircle';
import { Text } from '#/ui/appKit/Text';
import { ErrorRow } from '#/ui/listRows';
import type { SpaceListState } from '../state/SpaceListState';
import { OfflineFeedPlaceholder } from './OfflineFeedPlaceholder';
import { SpaceList, type SpaceListProps } from './SpaceList';

const EASING = Easing.bezier(0.4, 0, 0.2, 1);

export interface SpaceDrawerProps extends Omit<SpaceListProps, 'spaceListState'> {
  spaceListState?: SpaceListState;
  /** The panel is open over the map. */
  expanded?: boolean;
  loading?: boolean;
  /**
   * Stretches the change between spinner and content from 1 ms to 800 ms.
   */
  showScrollOnLoadAnimation?: boolean;
  /** Shown in place of the list. */
  spaceNotFoundError?: string;
  /**
   * Only its presence counts; the message is not shown.
   */
  error?: unknown;
  enableOfflineMode?: boolean;
  enableHideFeedMap?: boolean;
  styles?: StyleProp<ViewStyle>;
}

/** The panel that holds a feed's list, or its loading, not-found or failed state. */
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
  // Read from `list` rather than taken out of it, because the list and the placeholder need the
  // height too.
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

  const isEmpty = !spaceListState?.spaces.length;
  const showsOfflinePanel = Boolean(error) && enableOfflineMode;
  // A refresh brings up the spinner only when there is nothing else to see. With five spaces
  // loaded the list stays in view, and so does the offline panel, which has a refresh indicator of
  // its own. `loading` brings it up in any case.
  const isWaiting = loading || (isEmpty && !showsOfflinePanel && Boolean(list.refreshing));

  // The order sets the priority. A not-found message wins over loaded spaces, and loaded spaces
  // win over an error, so a failed refresh does not take the list away. An empty feed without an
  // error leaves the panel blank.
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
    if (spaceListState && !isEmpty) return <SpaceList {...list} spaceListState={spaceListState} />;
    if (showsOfflinePanel) return <OfflineFeedPlaceholder {...list} />;
    if (!error) return null;
    return (
      <View style={styles.failed}>
        <ErrorRow dark onRetry={() => list.onRefresh?.()} />
      </View>
    );
  }

  // With a height of 700, waiting puts the spinner at 0 and the content at 700, below; afterwards
  // the spinner goes to -700, above, and the content to 0. The panel is transparent until it is
  // expanded or has a list state.
  return (
    <Squircle
      topLarge={!enableHideFeedMap}
      bottomLarge={enableHideFeedMap && isDeviceSizeLarge}
      style={[styles.panel, { width, height, opacity: expanded || spaceListState ? 1 : 0 }, extraStyle]}
    >
      <MovingFrame style={StyleSheet.absoluteFill}>
        <AnimatedContainer {...slide} expanded={isWaiting} valueCollapsed={-height}>
          <View style={styles.centered} aria-hidden={!isWaiting}>
            <ActivityIndicator
              aria-label="Loading"
              size="large"
              color={Colors.White}
              animating={isWaiting}
              hidesWhenStopped={false}
            />
          </View>
        </AnimatedContainer>
        <AnimatedContainer {...slide} expanded={!isWaiting} valueCollapsed={height}>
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
  failed: { flex: 1, justifyContent: 'center', pointerEvents: 'box-none' },
});
