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

/** The logic of a layer, as its host sees it. */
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

/** What every kind of hit has in common. The getters fill the object they are given. */
export interface RaycastHitInterface {
  getHitPosition(out: Vector3): Vector3;
  /** 0 if the hit is not on an entity. */
  getHitObjectID(): EntityID;
  getHitType(): number;
  getHitNormal(out: Vector3): Vector3;
  getHitMatrix(out: Matrix4): Matrix4;
}

// Points of the payloads run from -1 to 1, y up, (0, 0) the centre of the view.

/** A point on the screen with the view as it was at that moment. */
export interface PointerPayload {
  x: number;
  y: number;
  getCamera(): Camera;
  /** From the camera through the point. The sender reuses the ray. */
  getRay(): Ray;
}

/** The sender reuses the vectors of the payloads below: copy what you keep. */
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
  /** The distance of the two fingers, divided by their distance at the previous move. */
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
  /** The most fingers at once since the last one came down. */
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
