import type { ReactElement } from 'react';
import type {
  AssetLib,
  Camera,
  CheckpointResult,
  EntityID,
  FlagsManager,
  Input,
  InputEmitter,
  LayerSettings,
  LocalLayerSimulator,
  Matrix4,
  NimbrelAPI,
  PayloadOf,
  Ray,
  SpaceCtx,
  UserConfig,
  Vector2,
  Vector3,
  ViewUpdateInfo,
} from '#/runtime';

/** The interface through which the host runs a layer. */
export interface LayerController {
  /** Sets the layer's scene, if any, on `viewUpdateInfo`. The host awaits it. */
  mount(api: NimbrelAPI, viewUpdateInfo: ViewUpdateInfo): Promise<void> | void;
  /** Undoes mount. The host does not await it. */
  unmount(api: NimbrelAPI): Promise<void> | void;
  /** Returns the UI shown above the 3D view. */
  createUi(): ReactElement | null;
  /** Null for a layer without a shared scene. */
  simulator(): LocalLayerSimulator | null;
  /** Saves edits that may be unsaved, also while the layer is paused. Returns undefined if there are none. */
  saveEdits?(): Promise<CheckpointResult> | undefined;
  /** Receives props from the screen that hosts the layer. */
  updateProps?(props: object): void;
}

export interface LayerClient {
  /** The layer's name; also the room name if the space has none. */
  name: string;
  controller: LayerController;
  assetLib?: AssetLib | null;
  settings?: LayerSettings | null;
}

export interface HarnessSetup {
  layerClient: LayerClient;
  spaceCtx: SpaceCtx;
  userConfig?: UserConfig | null;
  flagsManager: FlagsManager;
  /** The layer's input emitter. Defaults to a new one. */
  emitter?: InputEmitter | null;
}

/** The target to which input sources emit. */
export interface InputReceiver {
  /** Receives every input, also while no layer runs. */
  runtimeEmitter(): InputEmitter;
  emit<I extends Input>(input: I, payload?: PayloadOf<I>, count?: number): void;
}

/** Delivers inputs while it is registered. */
export interface InputSource {
  register(receiver: InputReceiver): void;
  unregister(receiver: InputReceiver): void;
}

/** The interface common to all hit types. The getters write to `out`. */
export interface RaycastHitInterface {
  getHitPosition(out: Vector3): Vector3;
  /** 0 if the hit is not on an entity. */
  getHitObjectID(): EntityID;
  getHitType(): number;
  getHitNormal(out: Vector3): Vector3;
  getHitMatrix(out: Matrix4): Matrix4;
}

// Payload coordinates range from -1 to 1, y up, with (0, 0) at the center of the view.

/** A screen point and the camera at the time of the event. */
export interface PointerPayload {
  x: number;
  y: number;
  getCamera(): Camera;
  /** The ray from the camera through the point. Reused between events. */
  getRay(): Ray;
}

/** The vectors of the payloads below are reused between events: copy them to keep them. */
export interface PointerMovePayload extends PointerPayload {
  /** Since the last move with the same single finger. */
  delta: Vector2;
  velocity: Vector2;
}

export interface PointerUpPayload extends PointerPayload {
  /** Where the gesture began. */
  origin: Vector2;
  /** From the release back to the origin. */
  delta: Vector2;
}

export interface MultiPointerPayload {
  /** The distance between the two fingers, divided by their distance at the previous move. */
  spreadFactor: number;
  /** In pixels. */
  touchCoordinates: [Vector2, Vector2];
}

export interface TouchPoint {
  x: number;
  y: number;
  identifier: number | string;
  getRay(): Ray;
}

export interface TouchArgs {
  /** The touches currently down, excluding one that was just lifted. */
  touches: TouchPoint[];
  getCamera(): Camera;
  /** The maximum number of simultaneous touches since the last touch started. */
  maxTouches: number;
}

export interface MousePayload extends PointerPayload {
  /** A bit mask, as in `MouseEvent.buttons`. */
  buttons: number;
}

export interface KeyPayload {
  keyCode: number;
}

declare module '#/runtime' {
  interface InputPayloads {
    POINTER_DOWN: PointerPayload;
    POINTER_MOVE: PointerMovePayload;
    POINTER_UP: PointerUpPayload;
    MULTI_POINTER_DOWN: MultiPointerPayload;
    KEY_DOWN: KeyPayload;
    KEY_UP: KeyPayload;
    WEB_MOUSE_DOWN: MousePayload;
    WEB_MOUSE_MOVE: MousePayload;
    WEB_MOUSE_UP: MousePayload;
    WEB_MOUSE_OUT: MousePayload;
    WEB_MOUSE_ENTER: MousePayload;
    WEB_MOUSE_WHEEL: number;
    WEB_TOUCH_START: TouchArgs;
    WEB_TOUCH_MOVE: TouchArgs;
    WEB_TOUCH_END: TouchArgs;
  }
}
