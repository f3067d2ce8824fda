import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { fetchMapStyle } from './mapStyle';
import type { MapEngine, MapStyle, Maps, MapViewProps } from './types';

interface Loaded {
  engine: MapEngine;
  mapStyle: MapStyle;
}

let accessToken = '';
const loads = new Map<string, Promise<Loaded>>();

/** Loads the library and the style once. Rejects while offline, or on a phone without the native module. */
function load(styleUrl: string): Promise<Loaded> {
  let loading = loads.get(styleUrl);
  if (!loading) {
    loading = Promise.all([import('./engine'), fetchMapStyle(styleUrl, accessToken)]).then(
      ([{ engine }, mapStyle]) => ({ engine, mapStyle }),
    );
    loads.set(styleUrl, loading);
    loading.catch(() => loads.delete(styleUrl));
  }
  return loading;
}

const clampZoom = (zoom: number, { maxZoom }: MapStyle) => Math.max(0, Math.min(zoom, maxZoom));

function MapView(props: MapViewProps) {
  const [loaded, setLoaded] = useState<Loaded>();
  const { styleUrl, center } = props;
  // A failed load is retried when the camera moves.
  useEffect(() => {
    // Until then the map's area stays empty.
    load(styleUrl).then(setLoaded, () => {});
  }, [styleUrl, ...center]);
  if (!loaded) return <View style={{ flex: 1 }} />;
  const { engine, mapStyle } = loaded;
  return <engine.View {...props} zoom={clampZoom(props.zoom, mapStyle)} mapStyle={mapStyle} />;
}

export const maps: Maps = {
  setAccessToken(token) {
    accessToken = token;
  },
  View: MapView,
  async snapshot(options) {
    const { engine, mapStyle } = await load(options.styleUrl);
    const uri = await engine.snapshot({ ...options, zoom: clampZoom(options.zoom, mapStyle) }, mapStyle);
    return { uri, attribution: mapStyle.attribution };
  },
};
