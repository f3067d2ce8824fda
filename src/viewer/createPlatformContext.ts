import { NativeLocalStorage } from '#/host/platform/NativeLocalStorage';
import { uuid } from '#/platform/uuid';
import { gpuTier } from '#/renderer/gpuTier';
import { Analytics, type PlatformContext, SpecialCoordinateSystems, ViewUtils } from '#/runtime';
import type { AppBridge } from './AppBridge';

const noop = () => {};
const unsupported = () => Promise.reject(new Error('The space viewer does not support this'));

/** Creates the platform context for a layer in the browser, without an AR session. Create one per mount. */
export function createPlatformContext(bridge: AppBridge): PlatformContext {
  // Entities of a system named "SCENE" are never removed, so the stored scene would grow with each session.
  const localSystem = `viewer_${uuid.random()}`;
  return {
    ar: {
      createAnchor: () => null,
      globalCoordinateSystem: () => SpecialCoordinateSystems.Map,
      localCoordinateSystem: () => localSystem,
      onTrackingUpdated: noop,
      removeTrackingUpdated: noop,
      worldcast: (_point, _flags, callback) => callback([]),
    },
    renderingSettings: {
      setAmbientLightEstimation: noop,
      setBloom: noop,
      setGrayscale: noop,
      setMinFeaturePointAccumulationDistance: noop,
      setDarkness: noop,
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
    setLayout: noop,
  };
}
