import {
  Camera,
  GeoJSONSource,
  Images,
  Layer,
  type MapRef,
  Map as NativeMap,
  StaticMapImageManager,
  type StyleSpecification,
  TransformRequestManager,
} from '@maplibre/maplibre-react-native';
import { type ComponentProps, type Ref, useLayoutEffect, useMemo } from 'react';
import { Image, Platform } from 'react-native';
import { withTimeout } from '../withTimeout';
import { featureAt, IMAGE_SCALE, PIN_LAYOUT, TOKEN_PARAMETER } from './mapStyle';
import type { MapEngine, MapStyle } from './types';

const SNAPSHOT_TIMEOUT_MS = 20_000;

function sendToken({ origin, token }: MapStyle): void {
  if (!token) return;
  const match = `^${origin.replaceAll('.', '\\.')}/`;
  TransformRequestManager.addUrlSearchParam({ id: origin, match, name: TOKEN_PARAMETER, value: token });
}

function MapView(props: ComponentProps<MapEngine['View']>) {
  const { mapStyle, center, zoom, pitch, images, pins, mapRef, onPress } = props;
  useLayoutEffect(() => sendToken(mapStyle), [mapStyle]);
  const scaledImages = useMemo(
    () =>
      Object.fromEntries(
        Object.entries(images).map(([name, image]) => [
          name,
          { source: { ...Image.resolveAssetSource(image), scale: IMAGE_SCALE } },
        ]),
      ),
    [images],
  );
  return (
    <NativeMap
      ref={mapRef as Ref<MapRef>}
      mapStyle={mapStyle.json as StyleSpecification}
      touchPitch
      logo={false}
      attribution={mapStyle.attribution !== ''}
      onPress={({ nativeEvent }) => onPress?.(featureAt(nativeEvent.lngLat))}
    >
      <Camera center={center} zoom={zoom} pitch={pitch} duration={0} />
      <Images images={scaledImages} />
      {pins && (
        <GeoJSONSource id={pins.sourceID} data={pins.shape}>
          <Layer id={pins.layerID} type="symbol" layout={PIN_LAYOUT} />
        </GeoJSONSource>
      )}
    </NativeMap>
  );
}

export const engine: MapEngine = {
  View: MapView,
  snapshot({ center, zoom, pitch, bearing, width, height }, mapStyle) {
    sendToken(mapStyle);
    const camera = { center, zoom, pitch, bearing };
    const image = StaticMapImageManager.createImage({
      ...camera,
      width,
      height,
      mapStyle: mapStyle.json,
      // An iPhone would put the file among the user's documents, and keep it.
      output: Platform.OS === 'ios' ? 'base64' : 'file',
      logo: false,
    });
    // Android's module only logs a failure.
    return withTimeout(image, SNAPSHOT_TIMEOUT_MS);
  },
};
