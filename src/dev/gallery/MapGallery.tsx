/*
 * Draws three still map images from fixed coordinates and, below them, the feed map with a list
 * that has one space in it. Nothing is fetched for the list, so the same places are shown on each
 * run.
 */
import { StyleSheet, View } from 'react-native';
import { Mapbox } from '#/feeds/map/Mapbox';
import { MapboxSnapshotImage, snapshotOf } from '#/feeds/map/MapboxSnapshotImage';

const LISBON = { latitude: 38.7, longitude: -9.1 };
/**
 * The selected index 0 points at the only space. Its location is the same as in the first
 * snapshot, so the two can be compared.
 */
const LIST = { spaces: [{ location: LISBON, hideGPS: false, deletedAt: null }], selectedSpaceIndex: 0 };

/** Map snapshots of a coast, the antimeridian and an unknown place, above the feed map. */
export default function MapGallery() {
  return (
    <View style={styles.page}>
      <View style={styles.snapshots}>
        <MapboxSnapshotImage {...snapshotOf(LISBON)} width={116} height={160} />
        <MapboxSnapshotImage {...snapshotOf({ latitude: 65, longitude: 180 })} width={116} height={160} />
        <MapboxSnapshotImage {...snapshotOf(null)} width={116} height={160} />
      </View>
      <Mapbox spaceListState={LIST} />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, gap: 4 },
  snapshots: { flexDirection: 'row', justifyContent: 'space-between' },
});
