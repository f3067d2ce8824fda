/*
 * Draws the two previews of where a capture ends up: a map picture for a new space, or the trailer
 * tile of an existing one. Both hand their picture as children to a shared panel that sets the
 * name and place beneath it. No state is held here; the data and the press handler arrive as
 * props, and the width for the map comes from context.
 */
import { memo, type ReactNode, useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import type { SpaceCreationState } from '#/core/types/UploadSession';
import type { SpaceMin } from '#/data/types';
import { MapboxSnapshotImage, snapshotOf } from '#/feeds/map/MapboxSnapshotImage';
import { Colors } from '#/ui/appKit/Colors';
import { DimensionsContext } from '#/ui/appKit/DimensionsContext';
import { Icon } from '#/ui/appKit/icons/Icon';
import { Text } from '#/ui/appKit/Text';
import { Touchable } from '#/ui/appKit/Touchable';
import { TrailerThumbnail } from '../TrailerThumbnail';
import { TileSquare } from '../tiles/TileSquare';

/**
 * Shared by the map, the space tile and the empty frame, so the text below starts at the same
 * height whichever is shown.
 */
const PREVIEW_HEIGHT = 152;

/**
 * Null or missing names leave the text elements in place without content, so the panel also works
 * before a space is assigned.
 */
function Panel(props: { name?: string | null; placeName?: string | null; children: ReactNode }) {
  return (
    <View style={styles.panel}>
      {props.children}
      <Text bold size={24} lineHeight={30} color={Colors.Black} textAlign="center" style={styles.name}>
        {props.name}
      </Text>
      <Text size={14} lineHeight={20} color={Colors.Grey} textAlign="center" style={styles.place}>
        {props.placeName}
      </Text>
    </View>
  );
}

/** The new space that a capture becomes. */
export const SpaceDetailsPresentational = memo(function SpaceDetailsPresentational(props: {
  capture: SpaceCreationState;
}) {
  // The map fills the width minus the panel's padding of 24 on both sides: a width of 390 gives
  // 390 - 48 = 342. Change `paddingHorizontal` and the 48 together.
  const { width } = useContext(DimensionsContext);
  const { name, poi, latitude, longitude } = props.capture;
  return (
    <Panel name={name} placeName={poi?.name}>
      <View style={styles.map}>
        <MapboxSnapshotImage
          {...snapshotOf({ latitude, longitude })}
          width={width - 48}
          height={PREVIEW_HEIGHT}
        />
      </View>
    </Panel>
  );
});

/** The existing space that a capture extends. */
export function SpaceExtendPresentational({ space, onPress }: { space: SpaceMin | null; onPress(): void }) {
  // Both branches run the same `onPress`, so the caller gets one signal for a first assignment and
  // for a change.
  return (
    <Panel name={space?.name} placeName={space?.pointOfInterest?.name}>
      {space ? (
        <TileSquare
          testID="assigned_space"
          size={PREVIEW_HEIGHT}
          label="Assign another space"
          onPress={onPress}
        >
          <TrailerThumbnail playbackID={space.trailerPlaybackID} />
        </TileSquare>
      ) : (
        <Touchable testID="assign_button" onPress={onPress} style={styles.frame}>
          <Icon name="info" size={24} color={Colors.Purple} />
          <Text bold uppercase letterSpacing={1.5} color={Colors.Purple}>
            Assign
          </Text>
        </Touchable>
      )}
    </Panel>
  );
}

/**
 * The frame repeats the preview size and the default corner radius of 32 from `TileSquare`, so
 * assigning a space swaps the picture without changing its outline.
 */
const styles = StyleSheet.create({
  panel: { alignItems: 'center', paddingHorizontal: 24, paddingTop: 28 },
  map: { overflow: 'hidden', borderRadius: 24, backgroundColor: Colors.GreyLight },
  name: { marginTop: 20, marginBottom: 4, maxWidth: '100%' },
  place: { maxWidth: '100%' },
  frame: {
    width: PREVIEW_HEIGHT,
    height: PREVIEW_HEIGHT,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 12,
    borderRadius: 32,
    borderWidth: 1,
    borderColor: Colors.GreyMediumLight,
  },
});
