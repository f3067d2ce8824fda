/** AR module operations that do not need a camera. */
export const CAMERA_INDEPENDENT = [
  'createScene',
  'deleteScene',
  'hideScene',
  'showScene',
  'updateView',
  'updateCachesWithChanges',
  'prepopulateGLTFRecord',
  'clearViewCaches',
  'simulateMemoryWarning',
  'stopAR',
  'setARConfiguration',
  'setTargetFrameRate',
  'setAmbientLightEstimation',
  'setBloom',
  'setGrayscale',
  'setDarkness',
  'setMinFeaturePointAccumulationDistance',
] as const;

/** Operations that the wrapper forwards unchanged. */
export const FORWARDED = [
  ...CAMERA_INDEPENDENT,
  'startARWithConfiguration',
  'startSensorCapture',
  'stopSensorCapture',
  'openTarsenTrackingSession',
  'openOnlineTarsenMappingSession',
  'openOfflineTarsenMappingSession',
  'convertTarsenMappingSession',
  'uploadDataFromOfflineTarsenMappingSession',
  'closeTarsenSession',
  'setLocalizationAnchors',
  'requestToken',
] as const;

/** Operations that the wrapper adapts. */
export const WRAPPED = [
  'worldcast',
  'takeSnapshot',
  'getFillRateClass',
  'getFeaturePointProximityThreshold',
] as const;
