import { type Camera, type Entity, HardwareInputs, type LifecyclePayload } from '#/runtime';
import type { Canvas, ExtensionAPI } from './ExtensionAPI';
import { type ExtensionMode, ExtensionModes } from './ExtensionModes';

/** The base class of editor extensions. Its hooks are no-ops by default. */
export class ExtensionBase<State extends object = object> {
  mode: ExtensionMode = ExtensionModes.Play;
  isFocused = false;
  api!: ExtensionAPI;
  /** The latest camera while the extension has the focus. */
  camera!: Camera;
  canvas!: Canvas;
  /** The state that the extension's UI renders. */
  state!: State;
  private uiUpdateCb: (() => void) | null = null;

  constructor() {
    // Bound, because they are registered as listeners.
    this.onUpdate = this.onUpdate.bind(this);
    this.onFixedUpdate = this.onFixedUpdate.bind(this);
    this.onViewportUpdate = this.onViewportUpdate.bind(this);
  }

  mount(api: ExtensionAPI): Promise<void> | void {
    this.api = api;
    api.inputEmitter.on(HardwareInputs.VIEWPORT_UPDATED, this.__setCamera);
    api.inputEmitter.on(HardwareInputs.CANVAS_UPDATED, this.__setCanvas);
    this.camera = api.initialCamera;
    this.canvas = api.initialCanvas;
  }

  unmount(): Promise<void> | void {
    this.api.inputEmitter.remove(HardwareInputs.VIEWPORT_UPDATED, this.__setCamera);
    this.api.inputEmitter.remove(HardwareInputs.CANVAS_UPDATED, this.__setCanvas);
  }

  onUpdate(_input: LifecyclePayload): void {}
  onFixedUpdate(_input: LifecyclePayload): void {}
  onViewportUpdate(_camera: Camera): void {}

  /** Receives the entity whose selection caused the focus, if any. */
  onEnterFocus(_entity?: Entity | null): void {}
  onExitFocus(): void {}

  /** Whether the extension keeps the focus when the editor's mode changes. */
  shouldStayFocused(): boolean {
    return false;
  }

  onChangeMode(_oldMode: ExtensionMode, _newMode: ExtensionMode): void {}

  /** Gives the view's camera back to the user, then calls `next`. The user may be asked first, and refuse. */
  releaseCamera(next: () => void): void {
    next();
  }

  setState(partial: Partial<State>): void {
    this.state = { ...this.state, ...partial };
    this.uiUpdateCb?.();
  }

  // Only the editor calls the methods below.

  __setUIUpdateCb(callback: (() => void) | null): void {
    this.uiUpdateCb = callback;
  }

  __setFocused(isFocused: boolean): void {
    this.isFocused = isFocused;
  }

  __setMode(mode: ExtensionMode): void {
    this.mode = mode;
  }

  readonly __setCamera = (camera: Camera): void => {
    this.camera = camera;
  };

  readonly __setCanvas = (canvas: Canvas): void => {
    this.canvas = { ...canvas };
  };
}
