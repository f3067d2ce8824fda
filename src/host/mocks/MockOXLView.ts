/*
 * Stands in for the AR module with inert members, so code that subscribes, configures a scene or
 * opens a session can run without a device. Members fall into a few shared behaviours: ignoring
 * the call, resolving with a fixed value, returning a removable subscription, or throwing. The
 * `satisfies` clause checks the object against the real interface without requiring every member.
 */
import type { OxlView } from '#/platform/ar/types';

/**
 * Ignores its arguments, callbacks included, so a caller that waits for a callback from one of
 * these members gets none.
 */
const noop = () => {};
/**
 * Every session gets the same handle, so handles cannot tell sessions apart.
 */
const handle = async () => '1';
const empty = async () => '';

/**
 * Wraps the throw in a function, so the error appears when the member is called and not while the
 * object is being built.
 */
function unavailable(message: string) {
  return (): never => {
    throw new Error(message);
  };
}

/**
 * The listener is dropped: no event is ever delivered, but callers can still call `remove` during
 * cleanup.
 */
const subscribe = () => ({ remove: noop });

/** A mock of the AR module. Its `updateView` never settles, so no game loop can run on it. */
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

  createScene: noop,
  deleteScene: noop,
  hideScene: noop,
  showScene: noop,
  startARWithConfiguration: noop,
  stopAR: noop,
  focusOnObject: noop,
  moveDestinationTargetBy: noop,
  getFeaturePointProximityThreshold: noop,
  getFillRateClass: noop,
  setARConfiguration: noop,
  setAmbientLightEstimation: noop,
  setBloom: noop,
  setDarkness: noop,
  setGrayscale: noop,
  setMinFeaturePointAccumulationDistance: noop,
  setTargetFrameRate: noop,
  worldcast: noop,

  // The executor ignores its resolve and reject functions, so code after an await of this call
  // does not run.
  updateView: () => new Promise(noop),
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
