/*
 * Renders a feed item as a trailer with its overlay, or a short notice if the space is deleted.
 * SpaceListItemController tracks the load state and passes it down through its render function.
 * The video's onLoad reports back to it, which stops the spinner. The props not picked out by name
 * travel on together to SpaceInfo.
 */
import { memo, useContext } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { FlagsContext } from '#/core/flags/FlagsContext';
import type { SpaceMin } from '#/data/types';
import { inertProps } from '#/ui/accessibilityProps';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { Text } from '#/ui/appKit/Text';
import { Video } from '#/ui/mobile/Video';
import { SpaceInfo } from './SpaceInfo';
import { SpaceListItemController } from './SpaceListItemController';

/**
 * Takes the place of both the trailer and the overlay when the space has a deletedAt value.
 */
export const CAPTURE_NOT_FOUND = 'Capture not found';

interface Props {
  testID?: string;
  index: number;
  space: SpaceMin;
  height: number;
  /** The item's feed is the one on screen. */
  focused?: boolean;
  /** The item is on screen or next to it, and has a player. */
  visible?: boolean;
  /** Keeps the player of an off-screen item loaded, but still, and its controls out of the tab order. */
  paused?: boolean;
  hideInfo?: boolean;
  /**
   * Goes to the video alone; SpaceInfo does not receive it.
   */
  onPlaying?(): void;
  openComments?(): void;
  openShare?(): void;
}

/** One space of a feed: its looping trailer under the overlay. */
export const SpaceListItem = memo(function SpaceListItem({
  focused = false,
  visible = false,
  paused = false,
  hideInfo = false,
  onPlaying,
  ...info
}: Props) {
  // Read from the rest object rather than destructured above, so that SpaceInfo still gets both
  // through the spread.
  const { space, height } = info;
  const { width } = useContext(DimensionsContext);
  const { enableSlowTrailerPlayback } = useContext(FlagsContext).settings;
  // Both flags are needed to mount the video. An item that is visible in an unfocused feed has no
  // player, whereas paused stops playback without unmounting it.
  const hasPlayer = focused && visible;
  return (
    <View style={[styles.item, { width, height }]} {...inertProps(paused)}>
      {space.deletedAt ? (
        <Text size={16} color={Colors.White}>
          {CAPTURE_NOT_FOUND}
        </Text>
      ) : (
        <>
          <SpaceListItemController focusedAndVisible={hasPlayer}>
            {({ loaded, showLoadingIndicator, onLoad }) => (
              <>
                <ActivityIndicator
                  aria-label="Loading"
                  size="large"
                  color={Colors.White}
                  animating={hasPlayer && !loaded}
                  aria-hidden={!hasPlayer || loaded}
                />
                <Video
                  muxId={space.trailerPlaybackID}
                  mountVideo={hasPlayer}
                  paused={paused || !focused}
                  rate={enableSlowTrailerPlayback ? 0.5 : 1}
                  loop
                  muted
                  disableFocus
                  hideShutterView
                  resizeMode="cover"
                  posterResizeMode="cover"
                  showPosterLoadingIndicator={showLoadingIndicator}
                  onLoad={onLoad}
                  onPlaying={onPlaying}
                  style={StyleSheet.absoluteFill}
                />
              </>
            )}
          </SpaceListItemController>
          {!hideInfo && <SpaceInfo {...info} socialButtonsVertical />}
        </>
      )}
    </View>
  );
});

/**
 * Centring places the spinner and the deleted notice; the video fills the item absolutely and
 * covers the spinner.
 */
const styles = StyleSheet.create({
  item: { alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.BlackTrue },
});
