import { OxlError } from '../errors/OxlError';
import type { Tracked } from '../scene/DeltaTracker';
import { type MaterialDef, validateShaderModifiers, validateShaderSource } from './materialDefs';

/** Receives an asset's change notifications. */
interface AssetOwner {
  _setDirty(asset: Asset): void;
}

/** A definition in an asset library, stored by reference. */
export abstract class Asset<Def extends object = object> implements Tracked {
  private hasChanged = true;

  constructor(
    readonly assetDef: Def,
    private readonly assetLib: AssetOwner,
  ) {
    this.setDirty();
  }

  get className(): string {
    return (this.constructor as unknown as { className: string }).className;
  }

  isDirty(): boolean {
    return this.hasChanged;
  }

  /** Marks the asset for upload to the renderer in the next frame. */
  setDirty(): void {
    this.assetLib._setDirty(this);
    this.hasChanged = true;
  }

  _setDirtiness(isDirty: boolean): void {
    this.hasChanged = isDirty;
  }
}

export class MaterialAsset extends Asset<MaterialDef> {
  static readonly className = 'MaterialAsset';

  constructor(assetDef: MaterialDef, assetLib: AssetOwner) {
    // Validate first, so an invalid definition never reaches the renderer.
    validate(assetDef);
    super(assetDef, assetLib);
  }
}

function validate({ type, shaderModifiers, shaderSource }: MaterialDef): void {
  const check = (label: string, run: () => void) => {
    try {
      run();
    } catch (error) {
      throw new OxlError(`Error validating ${label} for material ${type}: ${(error as Error).message}`);
    }
  };
  if (shaderModifiers) check('shader modifiers', () => validateShaderModifiers(shaderModifiers));
  if (shaderSource) check('shader source', () => validateShaderSource(shaderSource));
}

/** A parsed glTF document. */
export interface ModelDef {
  /** The model's key in its library, set by the library. */
  _uri?: string;
  [field: string]: unknown;
}

export class ModelAsset extends Asset<ModelDef> {
  static readonly className = 'ModelAsset';
}

export interface TextureDef {
  /** URI of one image, or of the six cube faces: +X, -X, +Y, -Y, +Z, -Z. */
  uri: string | string[];
  isCubeTexture: boolean;
}

export class TextureAsset extends Asset<TextureDef> {
  static readonly className = 'TextureAsset';
  readonly isCubeTexture: boolean;

  constructor(assetDef: TextureDef, assetLib: AssetOwner) {
    super(assetDef, assetLib);
    this.isCubeTexture = assetDef.isCubeTexture;
  }
}
