import { useEffect, useState } from 'react';
import { ActivityIndicator, Image, type ImageStyle, type StyleProp, StyleSheet, View } from 'react-native';
import { keepLoading } from '#/loading/keepLoading';
import { maps } from '#/platform/map';
import type { Snapshot } from '#/platform/map/types';
import { ChannelLogger } from '#/runtime/logging/log';
import { Colors } from '#/ui/appKit/Colors';
import { Text } from '#/ui/appKit/Text';
import pin from './images/map_pin_selected.png';
import { MapConstants } from './MapConstants';

const log = new ChannelLogger('Map');

/** Cut off at the top and at the bottom. */
const CROP = 35;

interface Coordinates {
  latitude?: number | null;
  longitude?: number | null;
}

export interface MapboxSnapshotImageProps {
  coordinates: Coordinates | null | undefined;
  zoom: number;
  width: number;
  height: number;
  showPin?: boolean;
  style?: StyleProp<ImageStyle>;
}

/** Kept for the whole run. */
const snapshotCache = new Map<string, Snapshot>();

const keyOf = ({ coordinates, width, height, zoom }: MapboxSnapshotImageProps) =>
  [coordinates?.longitude || '', coordinates?.latitude || '', width, height, zoom].join('_');

/** Returns the snapshot props for a capture: its place with a pin, or the whole world if that is unknown. */
export function snapshotOf(
  coordinates: Coordinates | null | undefined,
): Pick<MapboxSnapshotImageProps, 'coordinates' | 'zoom' | 'showPin'> {
  const { SNAPSHOT_UNDEFINED_CENTER_COORDINATE, SNAPSHOT_UNDEFINED_ZOOM, SNAPSHOT_DEFAULT_ZOOM } =
    MapConstants;
  return coordinates?.latitude == null || coordinates.longitude == null
    ? { coordinates: SNAPSHOT_UNDEFINED_CENTER_COORDINATE, zoom: SNAPSHOT_UNDEFINED_ZOOM, showPin: false }
    : { coordinates, zoom: SNAPSHOT_DEFAULT_ZOOM, showPin: true };
}

/** A still image of the map around a point. It is taken once, with the props of the first render. */
export function MapboxSnapshotImage(props: MapboxSnapshotImageProps) {
  const { coordinates, width, height, showPin = false, style } = props;
  const [first] = useState(props);
  const [snapshot, setSnapshot] = useState(() => snapshotCache.get(keyOf(first)));
  const [hasFailed, setFailed] = useState(false);

  useEffect(() => {
    const { coordinates, zoom, width, height } = first;
    if (snapshot || !coordinates || !width || !height) return;
    const take = () =>
      maps.snapshot({
        styleUrl: MapConstants.STYLE_URL,
        center: [coordinates.longitude ?? 0, coordinates.latitude ?? 0],
        width,
        height: height + 2 * CROP,
        zoom,
        pitch: 30,
        bearing: 0,
      });
    return keepLoading(take, {
      onLoaded(taken) {
        snapshotCache.set(keyOf(first), taken);
        setSnapshot(taken);
      },
      onFailed(error) {
        log.warn('Failed to take a map snapshot', error);
        setFailed(true);
      },
    });
  }, [first, snapshot]);

  if (!coordinates) return null;
  return (
    <View style={[styles.box, { width, height }]} testID="map_snapshot">
      {snapshot && (
        <>
          <Image
            role="img"
            aria-label="Map"
            source={{ uri: snapshot.uri }}
            resizeMode="cover"
            style={[{ width, height }, style]}
          />
          <Text size={8} color="#ffffffb0" textAlign="right" numberOfLines={1} style={styles.attribution}>
            {snapshot.attribution}
          </Text>
          {showPin && <Image source={pin} resizeMode="contain" style={styles.pin} />}
        </>
      )}
      {!snapshot && !hasFailed && (
        <ActivityIndicator aria-label="Loading" size="large" color={Colors.BlueLight} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  box: { alignItems: 'center', justifyContent: 'center' },
  attribution: { position: 'absolute', left: 4, right: 4, bottom: 3 },
  pin: { position: 'absolute', width: 18, height: 24 },
});
