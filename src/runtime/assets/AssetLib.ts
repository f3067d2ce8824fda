import { DeltaTracker } from '../scene/DeltaTracker';
import { type Asset, MaterialAsset, ModelAsset, type ModelDef, TextureAsset, type TextureDef } from './Asset';
import { BuiltInMaterialDefs, type MaterialDef } from './materialDefs';

export interface AssetLibDescription {
  materials?: Record<string, MaterialDef>;
  /** The key "default" names the default model. */
  models?: Record<string, ModelDef>;
  environmentCubeTexture?: TextureDef;
}

/** A layer's materials, models and environments. Not persisted or synced. */
export class AssetLib {
  readonly materials: Record<string, MaterialAsset> = {};
  readonly models: Record<string, ModelAsset | null> & { default: ModelAsset | null } = { default: null };
  readonly environmentCubeTexture?: TextureAsset;
  private _delta = new DeltaTracker<Asset>();

  constructor({ materials = {}, models = {}, environmentCubeTexture }: AssetLibDescription = {}) {
    for (const defs of [materials, BuiltInMaterialDefs]) {
      for (const [name, def] of Object.entries(defs)) this.materials[name] = new MaterialAsset(def, this);
    }
    const { default: defaultModel, ...others } = models;
    if (defaultModel) this.addModel('default', defaultModel);
    for (const [key, def] of Object.entries(others)) this.addModel(key, def);
    if (environmentCubeTexture) this.environmentCubeTexture = new TextureAsset(environmentCubeTexture, this);
  }

  /** Replaces a material of the same type. */
  addMaterial(def: MaterialDef): void {
    this.materials[def.type] = new MaterialAsset(def, this);
  }

  getDefaultModel(): ModelAsset | null {
    return this.models.default;
  }

  /** The assets that changed since the last `clean`. All are reported as dirty, including new ones. */
  delta(): DeltaTracker<Asset> {
    return this._delta;
  }

  clean(): void {
    if (this._delta.empty()) return;
    this._delta.clean();
    this._delta = new DeltaTracker();
  }

  _setDirty(asset: Asset): void {
    this._delta._addDirty(asset);
  }

  private addModel(key: string, def: ModelDef): void {
    def._uri = key;
    this.models[key] = new ModelAsset(def, this);
  }
}
