import { spaceLogLayer } from '#/capture/SpaceLogController';
import { composerLayer } from '#/editor/composer/composerLayer';
import { createLayerClient, type LayerModule } from '#/host/harness/createLayerClient';
import { MockController } from '#/host/mocks/MockController';

const DUMMY_LAYER: LayerModule = { layerName: 'dummy', controller: MockController };

/** The registry of layer modules, from which hosts create their layer clients. */
export class NimbrelBackend {
  private readonly modules = new Map<string, LayerModule>();

  readonly createLayerClient = createLayerClient;

  constructor() {
    this.registerModule(composerLayer);
    this.registerModule(spaceLogLayer);
  }

  /** Returns the module of that name, or an empty layer if no name is given. Throws for an unknown name. */
  layerModule(name?: string | null): LayerModule {
    if (!name) return DUMMY_LAYER;
    const module = this.modules.get(name);
    if (!module) throw new Error(`Unknown layer ${name}`);
    return module;
  }

  registerModule(module: LayerModule): void {
    this.modules.set(module.layerName, module);
  }
}
