import { NativeLocalStorage } from '#/host/platform/NativeLocalStorage';
import { uuid } from '#/platform/uuid';
import { gpuTier } from '#/renderer/gpuTier';
import { Analytics, type PlatformContext, SpecialCoordinateSystems, ViewUtils } from '#/runtime';
import type { AppBridge } from './AppBridge';

const ignore = () => {};
const unsupported = () => Promise.reject(new Error('The space viewer does not support this'));

/** What the page offers a layer in place of a phone with an AR session. Make one for each mount. */
export function createPlatformContext(bridge: AppBridge): PlatformContext {
  // Entities of a system named "SCENE" are never cleared away, so the stored scene would grow with each visit.
  const localSystem = `viewer_${uuid.random()}`;
  return {
    ar: {
      createAnchor: () => null,
      globalCoordinateSystem: () => SpecialCoordinateSystems.Map,
      localCoordinateSystem: () => localSystem,
      onTrackingUpdated: ignore,
      removeTrackingUpdated: ignore,
      worldcast: (_point, _flags, callback) => callback([]),
    },
    renderingSettings: {
      setAmbientLightEstimation: ignore,
      setBloom: ignore,
      setGrayscale: ignore,
      setMinFeaturePointAccumulationDistance: ignore,
      setDarkness: ignore,
    },
    deviceCapabilities: { getFillRateClass: (callback) => callback(gpuTier()) },
    storage: new NativeLocalStorage(),
    utils: {
      isRemotePlay: () => bridge.isInApp,
      takeSnapshot: unsupported,
      resizeImage: unsupported,
      getImageData: unsupported,
      getFeaturePointProximityThreshold: (callback) => callback(0),
    },
    viewUtils: new ViewUtils(),
    analytics: new Analytics((name, parameters) => bridge.logEvent(name, parameters)),
    // "Desktop" would hide the tutorials.
    layout: () => 'Mobile',
    setLayout: ignore,
  };
}
