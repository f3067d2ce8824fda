import { settings } from '#/core/config/settings';
import { maps } from '#/platform/map';
import type { LngLat } from '#/platform/map/types';

export const MapConstants = {
  SELECTED_PIN_LAYER: 'selectedPin',
  ACCESS_TOKEN: settings.mapKey,
  STYLE_URL: settings.mapStyleUrl,
  MAP_ZOOM_MINIMIZED: 12,
  DEFAULT_MAP_PITCH: 0,
  INITIAL_CENTER_COORDINATE: [-122.400021, 37.789085] as LngLat,
  /** Open ocean, for spaces without a location. */
  MIDDLE_OF_NOWHERE_COORDINATE: [-44.29838557836882, 32.627587163437994] as LngLat,
  ASSET_IMAGES: {
    assets: ['spaceIcon', 'spaceClusterIcon', 'map_pin_selected_large', 'map_pin_unselected'],
  },
  SNAPSHOT_UNDEFINED_CENTER_COORDINATE: { latitude: -20, longitude: -13 },
  SNAPSHOT_UNDEFINED_ZOOM: -100,
  SNAPSHOT_DEFAULT_ZOOM: 15,
} as const;

maps.setAccessToken(MapConstants.ACCESS_TOKEN);
