import { type Camera, type Entity, HardwareInputs, type LifecyclePayload } from '#/runtime';
import type { Canvas, ExtensionAPI } from './ExtensionAPI';
import { type ExtensionMode, ExtensionModes } from './ExtensionModes';

/** The base of every extension of the editor. The hooks do nothing until an extension fills them. */
export class ExtensionBase<State extends object = object> {
  mode: ExtensionMode = ExtensionModes.Play;
  isFocused = false;
  api!: ExtensionAPI;
  /** The latest one while the extension has the focus. */
  camera!: Camera;
  canvas!: Canvas;
  /** What the extension's own interface shows. */
  state!: State;
  private uiUpdateCb: (() => void) | null = null;

  constructor() {
    // They are registered as they stand.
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

  /** With the entity whose selection led here, if one did. */
  onEnterFocus(_entity?: Entity | null): void {}
  onExitFocus(): void {}

  /** Whether the focus outlives a change of the editor's mode. */
  shouldStayFocused(): boolean {
    return false;
  }

  onChangeMode(_oldMode: ExtensionMode, _newMode: ExtensionMode): void {}

  setState(partial: Partial<State>): void {
    this.state = { ...this.state, ...partial };
    this.uiUpdateCb?.();
  }

  // Only the editor calls the following.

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
