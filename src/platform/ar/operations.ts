/** The operations of the AR module that its wrapper hands on as they are. */
export const FORWARDED = [
  'createScene',
  'deleteScene',
  'hideScene',
  'showScene',
  'updateView',
  'updateCachesWithChanges',
  'prepopulateGLTFRecord',
  'clearViewCaches',
  'simulateMemoryWarning',
  'startARWithConfiguration',
  'stopAR',
  'setARConfiguration',
  'setTargetFrameRate',
  'startSensorCapture',
  'stopSensorCapture',
  'openTarsenTrackingSession',
  'openOnlineTarsenMappingSession',
  'openOfflineTarsenMappingSession',
  'convertTarsenMappingSession',
  'uploadDataFromOfflineTarsenMappingSession',
  'closeTarsenSession',
  'setLocalizationAnchors',
  'setAmbientLightEstimation',
  'setBloom',
  'setGrayscale',
  'setDarkness',
  'setMinFeaturePointAccumulationDistance',
  'requestToken',
] as const;

/** Those that the wrapper gives a form of its own. */
export const WRAPPED = [
  'worldcast',
  'takeSnapshot',
  'getFillRateClass',
  'getFeaturePointProximityThreshold',
] as const;
