import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { keepLoading } from '#/loading/keepLoading';
import { loadOnce } from '#/loading/loadOnce';
import { withTimeout } from '../withTimeout';
import { fetchMapStyle } from './mapStyle';
import type { MapEngine, MapStyle, Maps, MapViewProps } from './types';

interface Loaded {
  engine: MapEngine;
  mapStyle: MapStyle;
}

const STYLE_TIMEOUT_MS = 20_000;

let accessToken = '';

/** Loads the library and the style once. Rejects while offline, or on a phone without the native module. */
const load = loadOnce(async (styleUrl: string): Promise<Loaded> => {
  const [{ engine }, mapStyle] = await Promise.all([
    import('./engine'),
    withTimeout(fetchMapStyle(styleUrl, accessToken), STYLE_TIMEOUT_MS),
  ]);
  return { engine, mapStyle };
});

const clampZoom = (zoom: number, { maxZoom }: MapStyle) => Math.max(0, Math.min(zoom, maxZoom));

function MapView(props: MapViewProps) {
  const [loaded, setLoaded] = useState<Loaded>();
  const { styleUrl } = props;
  // Until then the map's area stays empty.
  useEffect(() => keepLoading(() => load(styleUrl), { onLoaded: setLoaded }), [styleUrl]);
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
