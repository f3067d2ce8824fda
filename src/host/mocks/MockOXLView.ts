import type { OxlView } from '#/platform/ar/types';

const nothing = () => {};
const handle = async () => '1';
const empty = async () => '';

function unavailable(message: string) {
  return (): never => {
    throw new Error(message);
  };
}

const subscribe = () => ({ remove: nothing });

/** Stands in for the AR module. Its `updateView` never settles, so no game loop can run on it. */
export const MockOXLView = {
  onAssetCacheCompletedRequest: subscribe,
  onReceiveMemoryWarning: subscribe,
  onMemoryUsageUpdate: subscribe,
  onTrackingResultUpdated: subscribe,
  onDidUpdateFrame: subscribe,
  onDidFailWithError: subscribe,
  onDidAddAnchors: subscribe,
  onDidUpdateAnchors: subscribe,
  onDidRemoveAnchors: subscribe,
  onCameraDidChangeTrackingState: subscribe,
  onSessionWasInterrupted: subscribe,
  onSessionInterruptionEnded: subscribe,
  onUploadFail: subscribe,
  onUploadSuccess: subscribe,
  onSensorPacketEnqueued: subscribe,

  createScene: nothing,
  deleteScene: nothing,
  hideScene: nothing,
  showScene: nothing,
  startARWithConfiguration: nothing,
  stopAR: nothing,
  focusOnObject: nothing,
  moveDestinationTargetBy: nothing,
  getFeaturePointProximityThreshold: nothing,
  getFillRateClass: nothing,
  setARConfiguration: nothing,
  setAmbientLightEstimation: nothing,
  setBloom: nothing,
  setDarkness: nothing,
  setGrayscale: nothing,
  setMinFeaturePointAccumulationDistance: nothing,
  setTargetFrameRate: nothing,
  worldcast: nothing,

  updateView: () => new Promise(nothing),
  updateCachesWithChanges: empty,
  simulateMemoryWarning: empty,
  clearUICaches: empty,
  clearViewCaches: empty,
  prepopulateGLTFRecord: async () => true,
  startSensorCapture: async () => {},
  stopSensorCapture: async () => {},
  setLocalizationAnchors: async () => {},
  openTarsenTrackingSession: handle,
  openOnlineTarsenMappingSession: handle,
  openOfflineTarsenMappingSession: handle,
  convertTarsenMappingSession: handle,
  uploadDataFromOfflineTarsenMappingSession: handle,
  closeTarsenSession: async () => true,

  TrackingConfiguration: {
    World: 'ARWorldTrackingConfiguration',
    Orientation: 'AROrientationTrackingConfiguration',
    Face: 'ARFaceTrackingConfiguration',
  },

  viewcast: unavailable('Not Implemented'),
  setCursor: unavailable('Not Implemented'),
  viewcastWithRay: unavailable('Not Implement'),
} satisfies Partial<OxlView> & Record<string, unknown>;
