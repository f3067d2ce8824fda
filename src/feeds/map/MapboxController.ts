import { type ReactNode, useMemo } from 'react';
import type { SpaceBase } from '#/data/types';
import type { LngLat, PointCollection, PointFeature } from '#/platform/map/types';
import { convertSpacesToGeoJSON, getSpaceCoordinates } from './geo';
import { MapConstants } from './MapConstants';

export interface MapboxProps {
  spaceListState?: {
    spaces: readonly Pick<SpaceBase, 'location' | 'hideGPS' | 'deletedAt'>[];
    selectedSpaceIndex: number;
  } | null;
  onPress?: (latitude: number, longitude: number) => void;
  enableHideGPSPin?: boolean;
}

export interface MapboxState {
  selectedSpaceJSON: PointCollection | undefined;
  centerCoordinate: LngLat;
  mapRef: (handle: unknown) => void;
  onPress: (feature: Partial<PointFeature>) => void;
}

/** The handle of the map that was mounted last. */
let mapHandle: unknown;

const mapRef = (handle: unknown) => {
  mapHandle = handle;
};

/** Derives the feed map's centre and pin from the selected space. */
export function MapboxController({
  spaceListState,
  onPress,
  enableHideGPSPin,
  children,
}: MapboxProps & { children: (state: MapboxState) => ReactNode }): ReactNode {
  const selected = spaceListState?.spaces[spaceListState.selectedSpaceIndex];
  const space = selected?.deletedAt ? undefined : selected;
  const hasPin = space !== undefined && !(enableHideGPSPin && space.hideGPS);
  const location = space?.location ?? null;
  const selectedSpaceJSON = useMemo(
    () => (hasPin ? convertSpacesToGeoJSON([{ location }], { icon: 'map_pin_selected_large' }) : undefined),
    [hasPin, location],
  );
  const center = space ? getSpaceCoordinates(space) : MapConstants.INITIAL_CENTER_COORDINATE;
  return children({
    selectedSpaceJSON,
    centerCoordinate: center[0] === 0 && center[1] === 0 ? MapConstants.MIDDLE_OF_NOWHERE_COORDINATE : center,
    mapRef,
    onPress({ geometry }) {
      if (mapHandle && geometry?.coordinates) onPress?.(geometry.coordinates[1], geometry.coordinates[0]);
    },
  });
}
