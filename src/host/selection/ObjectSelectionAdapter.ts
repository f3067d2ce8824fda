import {
  type Camera,
  type Entity,
  InputEmitter,
  type InputHandler,
  type LocalLayerSimulator,
  type NimbrelAPI,
  type Scene,
  ViewModes,
} from '#/runtime';
import { OxlError } from '#/runtime/errors/OxlError';
import type { Caster } from '../casting/Caster';
import type { Canvas, SelectionConfig } from './BaseSelectionHandler';
import { ObjectSelectionStatusEvents } from './events';
import { MouseSelectionHandler } from './MouseSelectionHandler';
import { TouchSelectionHandler } from './TouchSelectionHandler';

type LayerAPI = Pick<NimbrelAPI, 'inputEmitter' | 'viewMode' | 'utils'>;

/** Lets a user select a layer's entities by touch or mouse. Disabled by default. */
export class ObjectSelectionAdapter {
  private readonly touchHandler: TouchSelectionHandler;
  private readonly mouseHandler: MouseSelectionHandler;
  private readonly statusEmitter = new InputEmitter();
  private layer: { api: LayerAPI; scene: Scene } | null = null;
  private enabled = false;

  constructor(
    caster: Pick<Caster, 'cast'>,
    layerSimulator: Pick<LocalLayerSimulator, 'emit'>,
    private readonly getCamera: () => Camera,
    private readonly getCanvas: () => Canvas,
  ) {
    this.touchHandler = new TouchSelectionHandler(caster, layerSimulator);
    this.mouseHandler = new MouseSelectionHandler(caster, layerSimulator);
  }

  mount(api: LayerAPI, scene: Scene): void {
    this.layer = { api, scene };
  }

  unmount(): void {
    this.setEnabled(false);
  }

  isEnabled(): boolean {
    return this.enabled;
  }

  /** True from the first mouse button press on. */
  usingMouse(): boolean {
    return this.mouseHandler.usingMouse();
  }

  setConfig(config: SelectionConfig): void {
    this.touchHandler.setConfig(config);
    this.mouseHandler.setConfig(config);
  }

  /** Disabling keeps the selection; enabling clears it. */
  setEnabled(enabled: boolean): void {
    if (enabled === this.enabled) return;
    if (!this.layer) throw new OxlError('[ObjectSelectionAdapter] Could not switch on, it is not mounted');
    const { api, scene } = this.layer;
    for (const handler of this.handlersFor(api)) {
      if (enabled) handler.mount(api, scene, this.getCamera(), this.getCanvas());
      else handler.unmount(api);
    }
    const { ENABLED, DISABLED } = ObjectSelectionStatusEvents;
    this.statusEmitter.emit(enabled ? ENABLED : DISABLED);
    this.enabled = enabled;
  }

  /** For the events of `SelectionEvents`, `EntityManipulationEvents` and `ObjectSelectionStatusEvents`. */
  on<Payload>(event: string, listener: InputHandler<Payload>): void {
    this.touchHandler.on(event, listener);
    this.mouseHandler.on(event, listener);
    this.statusEmitter.on(event, listener);
  }

  removeListener<Payload>(event: string, listener: InputHandler<Payload>): void {
    this.touchHandler.removeListener(event, listener);
    this.mouseHandler.removeListener(event, listener);
    this.statusEmitter.remove(event, listener);
  }

  onSelectionChanged(listener: (selectedEntity: Entity | null) => void): void {
    this.mouseHandler.onSelectionChanged(listener);
    this.touchHandler.onSelectionChanged(listener);
  }

  getSelection(): Entity | null {
    return this.mouseHandler.getSelection() ?? this.touchHandler.getSelection();
  }

  setSelection(entity: Entity | null): void {
    this.latestHandler().setSelection(entity);
  }

  requestDeleteSelection(): void {
    this.latestHandler().requestDeleteSelection();
  }

  private latestHandler(): MouseSelectionHandler | TouchSelectionHandler {
    return this.usingMouse() ? this.mouseHandler : this.touchHandler;
  }

  private handlersFor(api: LayerAPI): Array<MouseSelectionHandler | TouchSelectionHandler> {
    switch (api.viewMode()) {
      case ViewModes.REMOTE:
        return api.utils.isRemotePlay() ? [this.touchHandler] : [this.touchHandler, this.mouseHandler];
      case ViewModes.AR:
        return [this.touchHandler];
      default:
        return [];
    }
  }
}
