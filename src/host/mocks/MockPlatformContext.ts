/*
 * Implements the platform services with fixed answers, for running layer code without a device.
 * `MockPlatformContext` creates its own service instances, so two contexts share no view state.
 * Queries report nothing found or supported, settings are ignored, and changing the layout throws.
 */
import {
  type ARService,
  Camera,
  type DeviceCapabilities,
  type ImageData,
  type LayoutName,
  type PlatformContext,
  type PlatformUtils,
  type RenderingSettings,
  type ScreenPoint,
  ViewUtils,
  type WorldcastResult,
} from '#/runtime';
import { OxlError } from '#/runtime/errors/OxlError';

/** An AR service that detects no surfaces. */
export class MockAR implements ARService {
  createAnchor(): null {
    return null;
  }

  globalCoordinateSystem(): string {
    return '';
  }

  localCoordinateSystem(): string {
    return '';
  }

  onTrackingUpdated(): void {}
  removeTrackingUpdated(): void {}

  worldcast(_point: ScreenPoint, _flags: number, callback: (results: WorldcastResult[]) => void): void {
    // Calls back before `worldcast` returns, so callers must not rely on the answer arriving
    // later.
    callback([]);
  }
}

export class MockRenderingSettings implements RenderingSettings {
  setAmbientLightEstimation(): void {}
  setEnvironmentLightingEstimation(): void {}
  setBloom(): void {}
  setGrayscale(): void {}
  setMinFeaturePointAccumulationDistance(): void {}
  setDarkness(): void {}
}

export class MockUtilsInterface implements PlatformUtils {
  isRemotePlay(): boolean {
    return false;
  }

  async takeSnapshot(): Promise<string> {
    return '';
  }

  async resizeImage(uri: string): Promise<string> {
    // Hands back the original image, whatever size was requested.
    return uri;
  }

  async getImageData(): Promise<ImageData> {
    return { base64: '', width: 0, height: 0 };
  }

  /** Never calls back. */
  getFeaturePointProximityThreshold(): void {}
}

export class MockAnalytics {
  logEvent(_name: string, _parameters?: Record<string, unknown>): void {}
}

/** A platform with no capabilities, which responds immediately. */
export class MockPlatformContext implements PlatformContext {
  readonly ar = new MockAR();
  readonly renderingSettings = new MockRenderingSettings();
  /**
   * Answers within the call itself, always with class 0.
   */
  readonly deviceCapabilities: DeviceCapabilities = { getFillRateClass: (callback) => callback(0) };
  /**
   * Code that runs on this context has to cope with missing storage.
   */
  readonly storage = null;
  readonly utils = new MockUtilsInterface();
  readonly viewUtils = new ViewUtils();
  /**
   * The cast is needed because only `logEvent` is implemented; other analytics methods would be
   * undefined at run time.
   */
  readonly analytics = new MockAnalytics() as PlatformContext['analytics'];

  layout(): LayoutName {
    return 'None';
  }

  setLayout(_layout: LayoutName): void {
    // Fails loudly, because `layout` always reports 'None' and a silently ignored change would
    // look like a success.
    throw new OxlError('You cannot set the layout on a MockPlatformContext');
  }

  getCamera(): Camera {
    // Each call creates a new camera, so changes made to one are not seen by the next caller.
    return new Camera();
  }
}
