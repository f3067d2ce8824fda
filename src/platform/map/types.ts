import type { ComponentType, Ref } from 'react';
import type { ImageRequireSource } from 'react-native';

export type LngLat = [longitude: number, latitude: number];

export interface PointFeature {
  type: 'Feature';
  geometry: { type: 'Point'; coordinates: LngLat };
  /** `icon` names one of the map's images. */
  properties: { icon?: string };
}

export interface PointCollection {
  type: 'FeatureCollection';
  features: PointFeature[];
}

interface MapCamera {
  styleUrl: string;
  center: LngLat;
  /** Clamped to the range that the style supports. */
  zoom: number;
  pitch: number;
}

export interface MapViewProps extends MapCamera {
  /** Whether symbols and tiles fade in. The camera always jumps. */
  animated: boolean;
  /** Images by name, at three pixels per point. */
  images: Readonly<Record<string, ImageRequireSource>>;
  pins?: { sourceID: string; layerID: string; shape: PointCollection };
  /** Receives the map library's own handle. */
  mapRef?: Ref<unknown>;
  onPress?(feature: Partial<PointFeature>): void;
}

export interface SnapshotOptions extends MapCamera {
  width: number;
  height: number;
  bearing: number;
}

/** An image of a map. The caller shows the attribution over it. */
export interface Snapshot {
  uri: string;
  /** Empty if the map needs none. */
  attribution: string;
}

export interface Maps {
  /** The token is sent only to the host of the style. */
  setAccessToken(token: string): void;
  /** Fills its parent. The map library is loaded on first render. */
  View: ComponentType<MapViewProps>;
  snapshot(options: SnapshotOptions): Promise<Snapshot>;
}

/** A map library behind the lazy facade. */
export interface MapEngine {
  View: ComponentType<MapViewProps & { mapStyle: MapStyle }>;
  /** Resolves to the URI of the image. */
  snapshot(options: SnapshotOptions, mapStyle: MapStyle): Promise<string>;
}

/** A downloaded style, and what the app reads from it. */
export interface MapStyle {
  json: object;
  maxZoom: number;
  backgroundColor: string;
  /** Plain text; empty if no source names one. */
  attribution: string;
  origin: string;
  token: string;
}
