import { WebViewAppEvents } from '#/host/appEvents';
import type { ObjectSelectionAdapter } from '#/host/selection/ObjectSelectionAdapter';
import { Emitter } from '#/platform/events/Emitter';
import {
  Camera,
  type Entity,
  HardwareInputs,
  type LocalLayerSimulator,
  type NimbrelAPI,
  VREventInputs,
} from '#/runtime';
import type { BidirectionalAnimation } from '#/ui/panelKit/animations';
import { initialCanvas } from '#/ui/panelKit/initialCanvas';
import type { TutorialData } from '#/ui/panelKit/TutorialScreen';
import { composerLog } from '../composerLog';
import type { ExtensionActionEmitter } from '../contract/ExtensionActionEmitter';
import { type Canvas, ExtensionAPI } from '../contract/ExtensionAPI';
import { ExtensionBase } from '../contract/ExtensionBase';
import type { ExtensionInputEmitter } from '../contract/ExtensionInputEmitter';
import type { ExtensionManifest } from '../contract/ExtensionManifest';
import { type ExtensionMode, ExtensionModes } from '../contract/ExtensionModes';
import { type Extension, mountExtension, unmountExtension } from '../contract/mountExtension';
import type { ExtensionLifecycleEventMap as Events } from './ExtensionLifecycleEvents';
import { loadExtension } from './extensionRegistry';
import { createPickerAnimation, createPickerInterpolations } from './pickerAnimation';

/** These come first in the picker; the others follow in load order. */
export const EXTENSION_PICKER_ORDER: readonly string[] = [
  'mesh-crop',
  'filter',
  'gltf-placer',
  'spatial-notes',
];

export const BALL_GAME_EXTENSION = 'brisko';
const VR_EXTENSION = 'paint';

export interface LoadedExtension {
  inputEmitter: ExtensionInputEmitter;
  actionEmitter: ExtensionActionEmitter;
  extension: Extension;
  manifest: ExtensionManifest;
}

/** Mounts extensions, and owns the editor's mode and which extension has the focus. */
export class ExtensionManager {
  private readonly loaded = new Map<string, LoadedExtension>();
  private readonly loading = new Set<string>();
  private readonly emitter = new Emitter<Events>();
  private readonly pickerAnimation: BidirectionalAnimation;
  private readonly pickerInterpolations: ReturnType<typeof createPickerInterpolations>;
  private currentMode: ExtensionMode;
  private focusedName = '';
  private pendingFocus = '';
  private latestCanvas: Canvas = { ...initialCanvas };
  private latestCamera = new Camera();
  private isInfoPanelOpen = false;

  constructor(
    private readonly api: NimbrelAPI,
    private readonly simulator: LocalLayerSimulator,
    private readonly raycaster: ExtensionAPI['raycaster'],
    private readonly selection: ObjectSelectionAdapter,
    mode: ExtensionMode = ExtensionModes.Play,
  ) {
    this.currentMode = this.isEditable() ? mode : ExtensionModes.Play;
    this.pickerAnimation = createPickerAnimation(this.currentMode === ExtensionModes.Edit);
    this.pickerInterpolations = createPickerInterpolations(
      this.pickerAnimation,
      api.layerSettings.bottomSafeAreaInset,
    );
    const { inputEmitter } = api;
    inputEmitter.on(HardwareInputs.VIEWPORT_UPDATED, (camera) => {
      this.latestCamera = camera;
    });
    inputEmitter.on(HardwareInputs.CANVAS_UPDATED, (canvas: Canvas) => {
      this.latestCanvas = canvas;
    });
    inputEmitter.on(WebViewAppEvents.INFO_PANEL, (isOpen) => {
      this.isInfoPanelOpen = isOpen;
    });
    inputEmitter.on(VREventInputs.VR_ENTER, () => this.setFocus(VR_EXTENSION));
    inputEmitter.on(VREventInputs.VR_EXIT, () => this.setFocus(''));
  }

  mode(): ExtensionMode {
    return this.currentMode;
  }

  /** Returns the focused extension's name, or an empty string. */
  focus(): string {
    return this.focusedName;
  }

  camera(): Camera {
    return this.latestCamera;
  }

  canvas(): Canvas {
    return this.latestCanvas;
  }

  /** Whether the app's information panel lies over the extensions' panels. */
  isCovered(): boolean {
    return this.isInfoPanelOpen;
  }

  uapi(): NimbrelAPI {
    return this.api;
  }

  isEditable(): boolean {
    return this.api.space.isEditable ?? true;
  }

  loadedExtensions(): ReadonlyMap<string, LoadedExtension> {
    return this.loaded;
  }

  extensionPickerAnimation(): BidirectionalAnimation {
    return this.pickerAnimation;
  }

  interpolations() {
    return this.pickerInterpolations;
  }

  on<Event extends keyof Events>(event: Event, listener: (...args: Events[Event]) => void): void {
    this.emitter.on(event, listener);
  }

  remove<Event extends keyof Events>(event: Event, listener: (...args: Events[Event]) => void): void {
    this.emitter.off(event, listener);
  }

  /** An empty name clears the focus. Listeners are notified before the extensions. */
  readonly setFocus = (name: string, entity?: Entity | null): void => {
    if (name === this.focusedName) return;
    if (this.loading.has(name)) {
      this.pendingFocus = name;
      return;
    }
    if (name && !this.loaded.has(name)) {
      composerLog.error(`Failed to focus unloaded / unpending extension ${name}`);
      return;
    }
    const previous = this.focusedName;
    this.focusedName = name;
    this.emitter.emit('Focus', name, entity);
    this.applyFocus(previous, false)?.onExitFocus?.();
    this.applyFocus(name, true)?.onEnterFocus?.(entity);
  };

  readonly setMode = (mode: ExtensionMode): void => {
    const previous = this.currentMode;
    if (mode === previous) return;
    this.currentMode = mode;
    this.emitter.emit('Mode', previous, mode);
    let staysFocused = false;
    for (const [name, { extension }] of this.loaded) {
      if (extension instanceof ExtensionBase) extension.__setMode(mode);
      extension.onChangeMode?.(previous, mode);
      if (name === this.focusedName) staysFocused = extension.shouldStayFocused?.() ?? false;
    }
    if (!staysFocused) this.setFocus('');
    if (mode === ExtensionModes.Edit) this.pickerAnimation.startAnimatingIn();
    else this.pickerAnimation.startAnimatingOut();
  };

  /** Handles a tap on a picker entry, which toggles that extension's focus. */
  readonly onExtensionSelected = (name: string): void => {
    this.setFocus(name === this.focusedName ? '' : name);
  };

  readonly getUIName = (name: string): string => this.loaded.get(name)?.manifest.uiName || name;

  /** Calls `next` once the focused extension, if any, no longer holds the camera. */
  releaseCamera(next: () => void): void {
    const release = () => {
      // Some extensions, such as cropping, hold the camera as long as they have the focus.
      if (!this.api.viewUtils.isControlsEnabled()) this.setFocus('');
      next();
    };
    const extension = this.loaded.get(this.focusedName)?.extension;
    if (extension?.releaseCamera) extension.releaseCamera(release);
    else release();
  }

  /** Notifies the focused extension that it lost the focus, without changing the focus or emitting an event. */
  clearFocus(): void {
    this.applyFocus(this.focusedName, false)?.onExitFocus?.();
  }

  getExtensionManifest(name: string): Promise<ExtensionManifest> {
    return loadExtension(name);
  }

  /** Creates and mounts an extension. Resolves to its manifest, or to null if it was already added. */
  async addExtension(name: string, givenManifest?: ExtensionManifest): Promise<ExtensionManifest | null> {
    if (this.loaded.has(name) || this.loading.has(name)) return null;
    let manifest = givenManifest;
    this.loading.add(name);
    try {
      manifest ??= await loadExtension(name);
    } finally {
      this.loading.delete(name);
    }
    const extension = new manifest.entryPoint();
    const api = new ExtensionAPI(
      this.api,
      this.simulator,
      this.raycaster,
      this.selection,
      { ...this.latestCanvas },
      this.latestCamera,
    );
    this.loaded.set(name, {
      inputEmitter: api.inputEmitter,
      actionEmitter: api.actionEmitter,
      extension,
      manifest,
    });
    mountExtension(extension, api);
    if (extension instanceof ExtensionBase) {
      extension.__setFocused(false);
      extension.__setCamera(this.latestCamera);
      extension.__setMode(this.currentMode);
    }
    if (name === this.pendingFocus) {
      this.pendingFocus = '';
      this.setFocus(name);
    }
    return manifest;
  }

  removeExtension(name: string): void {
    const entry = this.loaded.get(name);
    if (!entry) return;
    if (name === this.focusedName) this.setFocus('');
    unmountExtension(entry.extension, entry.inputEmitter);
    this.loaded.delete(name);
  }

  forEachExtension(visit: (extension: Extension, manifest: ExtensionManifest) => void): void {
    for (const { extension, manifest } of this.loaded.values()) visit(extension, manifest);
  }

  /** Returns the focused extension's manifest. */
  tryGetFocusedExtension(): ExtensionManifest | null {
    return this.loaded.get(this.focusedName)?.manifest ?? null;
  }

  getExtensionTutorialData(name: string): TutorialData | null {
    const { tutorialImageSource, tutorialHeader } = this.loaded.get(name)?.manifest ?? {};
    return tutorialImageSource && tutorialHeader ? { tutorialImageSource, tutorialHeader } : null;
  }

  getActiveExtensions(): string[] {
    return [...this.loaded.keys()];
  }

  /** Returns the picker's entries in order. Only employees can place the ball game. */
  getUISortedActiveExtensions(): string[] {
    const { isEmployee } = this.api.layerSettings;
    return [...new Set([...EXTENSION_PICKER_ORDER, ...this.loaded.keys()])].filter(
      (name) => this.loaded.has(name) && (isEmployee || name !== BALL_GAME_EXTENSION),
    );
  }

  /** Enables or disables an extension's inputs. Returns the extension so that the caller can run its hook. */
  private applyFocus(name: string, isFocused: boolean): Extension | undefined {
    const entry = this.loaded.get(name);
    if (!entry) return undefined;
    const { inputEmitter, extension } = entry;
    if (isFocused) inputEmitter.enable();
    else inputEmitter.disable();
    if (extension instanceof ExtensionBase) {
      extension.__setFocused(isFocused);
      extension.__setCamera(this.latestCamera);
    }
    return extension;
  }
}
