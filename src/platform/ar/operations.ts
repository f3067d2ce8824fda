/** AR module operations that do not need a camera. */
export const QUIET = [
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
  ...QUIET,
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
