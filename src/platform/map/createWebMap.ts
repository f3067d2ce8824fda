import { type MapOptions, type StyleSpecification, Map as WebMap } from 'maplibre-gl';
import { authorize } from './mapStyle';
import type { MapStyle } from './types';

/** Creates a map in the browser. Throws if there is no WebGL context. */
export function createWebMap(
  container: HTMLElement,
  mapStyle: MapStyle,
  options: Partial<MapOptions>,
): WebMap {
  const map = new WebMap({
    container,
    style: mapStyle.json as StyleSpecification,
    attributionControl: false,
    transformRequest: (url) => ({ url: authorize(url, mapStyle) }),
    ...options,
  });
  // The map is a backdrop, not a keyboard stop.
  map.getCanvas().tabIndex = -1;
  return map;
}
