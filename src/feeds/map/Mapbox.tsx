import { useContext } from 'react';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { maps } from '#/platform/map';
import map_pin_selected_large from './images/map_pin_selected_large.png';
import map_pin_unselected from './images/map_pin_unselected.png';
import spaceClusterIcon from './images/spaceClusterIcon.png';
import spaceIcon from './images/spaceIcon.png';
import { MapboxController, type MapboxProps } from './MapboxController';
import { MapConstants } from './MapConstants';

const IMAGES: Record<(typeof MapConstants.ASSET_IMAGES.assets)[number], number> = {
  spaceIcon,
  spaceClusterIcon,
  map_pin_selected_large,
  map_pin_unselected,
};

/** The map behind a feed. It fills its parent and follows the selected space. */
export function Mapbox(props: MapboxProps) {
  const { enableAnimatedMapbox } = useContext(FlagsContext).settings;
  return (
    <MapboxController {...props}>
      {({ selectedSpaceJSON: shape, centerCoordinate, mapRef, onPress }) => (
        <maps.View
          styleUrl={MapConstants.STYLE_URL}
          center={centerCoordinate}
          zoom={MapConstants.MAP_ZOOM_MINIMIZED}
          pitch={MapConstants.DEFAULT_MAP_PITCH}
          animated={enableAnimatedMapbox}
          images={IMAGES}
          pins={
            shape && { sourceID: 'selectedPinShapeSource', layerID: MapConstants.SELECTED_PIN_LAYER, shape }
          }
          mapRef={mapRef}
          onPress={onPress}
        />
      )}
    </MapboxController>
  );
}
