export interface Subscription {
  remove(): void;
}

/** A column-major 4x4 matrix. */
type MatrixNumbers = ArrayLike<number>;

/** One AR camera frame. The object is reused: copy it to keep it. */
export interface CameraFrame {
  /** Camera space to the local coordinate system of the AR session. */
  worldTransform: MatrixNumbers;
  projection: MatrixNumbers;
  /** Seconds since AR was started. */
  time: number;
}

export interface PlaneAnchor {
  identifier: string;
  type: 'PLANE';
  worldTransform: MatrixNumbers;
  props: { alignment: 'horizontal' | 'vertical'; width: number; height: number };
}

export interface WorldHit {
  /** Exactly one of the requested hit type flags. */
  type: number;
  /** The hit's pose; its +Y axis is the normal of the surface. */
  worldTransform: number[];
  /** From the camera, in metres. */
  distance: number;
  anchor?: { type: 'PLANE'; props: { alignment: 'horizontal' | 'vertical' } };
}

interface TrackingResult {
  sessionHandle: string;
  anchor: string;
  localized: boolean;
  /** The anchor's coordinate system to the local one of the AR session. */
  transform: number[];
}

/** Tracking quality and the reason it is limited. */
export interface Tracking {
  state: 'normal' | 'limited';
  reason: 'none' | 'initializing' | 'excessiveMotion' | 'insufficientFeatures';
}

/** AR event payloads by event name. */
export interface ArEvents {
  ASSET_CACHE_COMPLETED_REQUEST: { uri: string; size: number };
  RECEIVED_MEMORY_WARNING: undefined;
  MEMORY_USAGE_UPDATE: { bytesUsed: number; totalBytes: number };
  TRACKING_RESULT_UPDATED: TrackingResult;
  DID_UPDATE_FRAME: CameraFrame;
  DID_FAIL_WITH_ERROR: { message: string };
  DID_ADD_ANCHORS: { anchors: PlaneAnchor[] };
  DID_UPDATE_ANCHORS: { anchors: PlaneAnchor[] };
  DID_REMOVE_ANCHORS: { anchors: PlaneAnchor[] };
  CAMERA_DID_CHANGE_TRACKING_STATE: Tracking;
  SESSION_WAS_INTERRUPTED: undefined;
  SESSION_INTERRUPTION_ENDED: undefined;
  /** The recording cannot continue. What was written so far is kept, and `stopSensorCapture` rejects. */
  SENSOR_CAPTURE_FAILED: undefined;
  TARSEN_KEYFRAME_ACCEPTED: undefined;
  TARSEN_PACKET_WRITTEN: { sessionHandle: string | number; packetNumber: number };
  TARSEN_UPLOAD_FAIL: unknown;
  TARSEN_UPLOAD_SUCCESS: unknown;
}

/** `emit` also calls the app's listeners, synchronously. */
export interface ArEmitter {
  addListener(event: string, listener: (payload: never) => void): Subscription;
  emit(event: string, payload?: unknown): void;
}

export interface ArConfiguration {
  tracking?: string;
  detection?: { detectPlanes?: boolean; detectImages?: unknown[] };
  transition?: { resetTracking?: boolean; removeExistingAnchors?: boolean };
  disableEnvironmentLighting?: boolean;
}

export interface SensorCapture {
  /** Output file for the video. */
  videoURI: string;
  /** Output file for the camera poses. */
  protoURI: string;
  hd: boolean;
}

/** 1: cached. 2: cached and ready to render. */
export type CacheLevel = 1 | 2;

/** Operations with the same signature in the AR module and its wrapper. */
interface SharedOperations {
  createScene(room: string, globalSystem: string, localSystem: string): void;
  deleteScene(room: string): void;
  hideScene(room: string): void;
  showScene(room: string): void;
  /** Applies a frame's changes. An empty string means no change. */
  updateView(room: string, materials: string, scene: string): Promise<unknown>;
  updateCachesWithChanges(levels: Record<string, CacheLevel>): Promise<unknown>;
  prepopulateGLTFRecord(uri: string): Promise<unknown>;
  clearViewCaches(): Promise<unknown>;
  simulateMemoryWarning(): Promise<unknown>;

  /** Emits "DID_FAIL_WITH_ERROR" when camera access is denied. */
  startARWithConfiguration(configuration?: ArConfiguration): void;
  stopAR(): void;
  setARConfiguration(configuration: ArConfiguration): void;
  setTargetFrameRate(framesPerSecond: number): void;
  startSensorCapture(files: SensorCapture): Promise<unknown>;
  /** Settles when both files are complete. */
  stopSensorCapture(): Promise<unknown>;

  /** Localizes the camera in an anchor's map until the session closes; emits "TRACKING_RESULT_UPDATED". */
  openTarsenTrackingSession(anchor: string, anchorID?: string, useFaiss?: boolean): Promise<string>;
  openOnlineTarsenMappingSession(): Promise<string>;
  openOfflineTarsenMappingSession(): Promise<string>;
  convertTarsenMappingSession(handle: string): Promise<string>;
  uploadDataFromOfflineTarsenMappingSession(handle: string): Promise<string>;
  closeTarsenSession(handle: string, keepData?: boolean): Promise<boolean>;
  setLocalizationAnchors(anchors: string[]): Promise<unknown>;

  setAmbientLightEstimation(on: boolean): void;
  setBloom(amount: number): void;
  /** 0: original camera image; 1: grayscale. */
  setGrayscale(amount: number): void;
  /** 0: original camera image; 1: black. */
  setDarkness(amount: number): void;
  /** In metres: closer feature points are merged. */
  setMinFeaturePointAccumulationDistance(distance: number): void;

  /** The device's push token. */
  requestToken(): Promise<string>;
}

/** The raw AR module, `OXLBridge`. */
export interface ArModule extends SharedOperations {
  /** The point is in pixels of the app's window. The nearest hit comes first. */
  worldcast(x: number, y: number, flags: number): Promise<WorldHit[]>;
  /** Resolves to the path of a screenshot of the AR view. */
  takeSnapshot(): Promise<string>;
  /** GPU tier: 0, 1 or 2. */
  getFillRateClass(): Promise<number>;
  /** In metres. */
  getFeaturePointProximityThreshold(): Promise<number>;
  /** For testing error reporting: rejects a promise or throws an exception. */
  rejectNativePromise(): Promise<unknown>;
  throwNativeException(): void;
}

/** The subscriptions of `OxlView` and the events they listen to. */
export const SUBSCRIPTIONS = {
  onAssetCacheCompletedRequest: 'ASSET_CACHE_COMPLETED_REQUEST',
  onReceiveMemoryWarning: 'RECEIVED_MEMORY_WARNING',
  onMemoryUsageUpdate: 'MEMORY_USAGE_UPDATE',
  onTrackingResultUpdated: 'TRACKING_RESULT_UPDATED',
  onDidUpdateFrame: 'DID_UPDATE_FRAME',
  onDidFailWithError: 'DID_FAIL_WITH_ERROR',
  onDidAddAnchors: 'DID_ADD_ANCHORS',
  onDidUpdateAnchors: 'DID_UPDATE_ANCHORS',
  onDidRemoveAnchors: 'DID_REMOVE_ANCHORS',
  onCameraDidChangeTrackingState: 'CAMERA_DID_CHANGE_TRACKING_STATE',
  onSessionWasInterrupted: 'SESSION_WAS_INTERRUPTED',
  onSessionInterruptionEnded: 'SESSION_INTERRUPTION_ENDED',
  onSensorCaptureFailed: 'SENSOR_CAPTURE_FAILED',
  onKeyframeAccepted: 'TARSEN_KEYFRAME_ACCEPTED',
  onSensorPacketEnqueued: 'TARSEN_PACKET_WRITTEN',
  onUploadFail: 'TARSEN_UPLOAD_FAIL',
  onUploadSuccess: 'TARSEN_UPLOAD_SUCCESS',
} as const satisfies Record<string, keyof ArEvents>;

type Subscriptions = {
  [K in keyof typeof SUBSCRIPTIONS]: (
    listener: (payload: ArEvents[(typeof SUBSCRIPTIONS)[K]]) => void,
  ) => Subscription;
};

/** Singleton wrapper around the AR module. */
export interface OxlView extends SharedOperations, Subscriptions {
  /** False without an AR module: nothing renders, and camera operations fail. */
  readonly isAvailable: boolean;
  readonly TrackingConfiguration: {
    readonly World: 'ARWorldTrackingConfiguration';
    readonly Orientation: 'AROrientationTrackingConfiguration';
    readonly Face: 'ARFaceTrackingConfiguration';
  };
  /** The point is in normalized device coordinates; on failure the callback is never called. */
  worldcast(point: { x: number; y: number }, flags: number, callback: (hits: WorldHit[]) => void): void;
  /** Resolves to the "file://" URL of a screenshot of the AR view. */
  takeSnapshot(): Promise<string>;
  getFillRateClass(callback: (fillRateClass: number) => void): void;
  getFeaturePointProximityThreshold(callback: (distance: number) => void): void;
  /** The shared emitter of the module's events. */
  getEmitter(): ArEmitter;
}
