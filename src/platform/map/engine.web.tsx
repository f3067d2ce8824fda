import type { Map as WebMap } from 'maplibre-gl';
import { type ComponentProps, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useLatest } from '../hooks/useLatest';
import { createWebMap } from './createWebMap';
import { featureAt, IMAGE_SCALE, PIN_LAYOUT } from './mapStyle';
import { takeSnapshot } from './takeSnapshot';
import type { MapEngine, MapViewProps } from './types';

async function addImages(map: WebMap, images: MapViewProps['images']): Promise<void> {
  const add = async ([name, image]: [string, number]) => {
    // The web build imports an image as its URL.
    const { data } = await map.loadImage(String(image));
    map.addImage(name, data, { pixelRatio: IMAGE_SCALE });
  };
  // A missing image only hides its pin.
  await Promise.allSettled(Object.entries(images).map(add));
}

function MapView(props: ComponentProps<MapEngine['View']>) {
  const { mapStyle, center, zoom, pitch, animated, images, pins, mapRef } = props;
  const container = useRef<HTMLDivElement>(null);
  const latest = useLatest(props);
  const [map, setMap] = useState<WebMap>();
  useImperativeHandle(mapRef, () => map, [map]);

  useEffect(() => {
    const { center, zoom, pitch } = latest.current;
    let created: WebMap | undefined;
    try {
      const options = { center, zoom, pitch, fadeDuration: animated ? 300 : 0 };
      created = createWebMap(container.current as HTMLDivElement, mapStyle, options);
    } catch {
      // No WebGL context is available: only the background colour shows.
      return;
    }
    created.on('click', ({ lngLat }) => latest.current.onPress?.(featureAt(lngLat.toArray())));
    created.once('style.load', async () => {
      if (created) await addImages(created, images);
      if (created) setMap(created);
    });
    return () => {
      created?.remove();
      created = undefined;
      setMap(undefined);
    };
  }, [mapStyle, animated, images]);

  const [longitude, latitude] = center;
  useEffect(() => {
    map?.jumpTo({ center: [longitude, latitude], zoom, pitch });
  }, [map, longitude, latitude, zoom, pitch]);

  const { sourceID, layerID, shape } = pins ?? {};
  useEffect(() => {
    // A removed map has no style.
    if (!map?.style || !sourceID || !layerID || !shape) return;
    map.addSource(sourceID, { type: 'geojson', data: shape });
    map.addLayer({ id: layerID, type: 'symbol', source: sourceID, layout: PIN_LAYOUT });
    return () => {
      if (map.style) map.removeLayer(layerID).removeSource(sourceID);
    };
  }, [map, sourceID, layerID, shape]);

  return (
    <View style={{ flex: 1, backgroundColor: mapStyle.backgroundColor }}>
      <div ref={container} style={{ position: 'absolute', inset: 0, overflow: 'hidden' }} />
      {mapStyle.attribution !== '' && <Text style={styles.attribution}>{mapStyle.attribution}</Text>}
    </View>
  );
}

export const engine: MapEngine = { View: MapView, snapshot: takeSnapshot };

const styles = StyleSheet.create({
  attribution: { position: 'absolute', right: 4, bottom: 4, fontSize: 9, color: '#ffffffb0' },
});
