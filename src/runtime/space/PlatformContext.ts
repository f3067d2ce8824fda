import type { Matrix4 } from 'three';
import type { Transform } from '../scene/Transform';
import type { Analytics } from './Analytics';
import type { ScreenPoint } from './ViewInterface';
import type { ViewUtils } from './ViewUtils';

/** A hit of a screen raycast against the real world. */
export interface WorldcastResult {
  /** The raycast flag that matched. */
  type: number;
  worldTransform: Matrix4;
  distance: number;
  /** Alignment of the plane that was hit. */
  alignment: 'Horizontal' | 'Vertical' | 'None';
}

/**
 * Called when the pose of one coordinate system relative to another changes. The caller owns the transform; copy it
 * to keep it.
 */
export type TrackingListener = (from: string, to: string, transform: Transform) => void;

export interface ARService {
  createAnchor(): unknown;
  /** The names of the map's coordinate system and of this device's own. */
  globalCoordinateSystem(): string;
  localCoordinateSystem(): string;
  onTrackingUpdated(listener: TrackingListener): void;
  removeTrackingUpdated(listener: TrackingListener): void;
  worldcast(point: ScreenPoint, flags: number, callback: (results: WorldcastResult[]) => void): void;
}

export interface RenderingSettings {
  setAmbientLightEstimation(value: boolean): void;
  setBloom(value: number): void;
  setGrayscale(value: number): void;
  setMinFeaturePointAccumulationDistance(value: number): void;
  setDarkness(value: number): void;
}

export interface DeviceCapabilities {
  /** GPU tier: 0, 1 or 2. */
  getFillRateClass(callback: (fillRateClass: number) => void): void;
}

export interface DeviceStorage {
  /** Rejects if the key does not exist. */
  get(key: string): Promise<string>;
  set(key: string, value: string): Promise<void>;
  delete(key: string): Promise<void>;
}

/** Fractions of an image's width and height. */
export interface ImageCropRect {
  x: number;
  y: number;
  width: number;
  height: number;
}

export interface ImageData {
  base64: string;
  /** In pixels. */
  width: number;
  height: number;
}

export interface PlatformUtils {
  isRemotePlay(): boolean;
  /** Resolves to the URL of a screenshot of the view. */
  takeSnapshot(): Promise<string>;
  /** Crops and scales an image. Resolves to the new image's URL. */
  resizeImage(uri: string, rect: ImageCropRect, scale?: number): Promise<string>;
  getImageData(uri: string): Promise<ImageData>;
  getFeaturePointProximityThreshold(callback: (distance: number) => void): void;
}

/** "Mobile" on the phone. */
export type LayoutName = 'Mobile' | 'Desktop' | 'VR' | 'None';

/** The device capabilities available to a layer. */
export interface PlatformContext {
  readonly ar: ARService;
  readonly renderingSettings: RenderingSettings;
  readonly deviceCapabilities: DeviceCapabilities;
  readonly storage: DeviceStorage | null;
  readonly utils: PlatformUtils;
  readonly viewUtils: ViewUtils;
  readonly analytics: Analytics;
  layout(): LayoutName;
  setLayout(layout: LayoutName): void;
}
