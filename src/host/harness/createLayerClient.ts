import { type AssetLib, createLayerSettings, type LayerSettings } from '#/runtime';
import type { LayerClient, LayerController } from '../types';

/** What a layer module exports for hosts to run it. */
export interface LayerModule {
  layerName: string;
  controller: new () => LayerController;
  assetLib?: AssetLib;
}

/** Creates a new instance of a layer, ready for a harness to mount. */
export function createLayerClient(module: LayerModule, settings?: Partial<LayerSettings>): LayerClient {
  return {
    name: module.layerName,
    controller: new module.controller(),
    assetLib: module.assetLib,
    settings: createLayerSettings(settings),
  };
}
