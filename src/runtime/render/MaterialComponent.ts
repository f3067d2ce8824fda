import { Vector2 } from 'three';
import { MATERIAL_DEFAULTS } from '#/renderer/materialDefaults';
import { Component } from '../scene/Component';
import { registerComponent } from '../scene/componentSerializer';
import type { TextureReference } from '../utils/ComponentUtil';

/** The fields of a material's state that hold textures. */
export const TEXTURE_MAPS = [
  'map',
  'lightMap',
  'aoMap',
  'emissiveMap',
  'bumpMap',
  'normalMap',
  'displacementMap',
  'roughnessMap',
  'metalnessMap',
  'alphaMap',
  'envMap',
] as const;

type TextureMaps = { [Map in (typeof TEXTURE_MAPS)[number]]?: TextureReference };

export interface MaterialState extends TextureMaps {
  /** Name of a material in the layer's asset library. */
  type: string;
  /** 24-bit RGB. */
  baseColor?: number;
  roughness?: number;
  metalness?: number;
  /** "OPAQUE" or "BLEND". */
  alphaMode?: string;
  /** Texture repeat count. */
  repeat?: Vector2;
  /** Other material properties and uniform values. */
  [property: string]: unknown;
}

export const CommonMaterialPropertyDefaults = MATERIAL_DEFAULTS;

/** The surface material of an entity. */
export class MaterialComponent extends Component<MaterialState> {
  static readonly className = 'MaterialComponent';
  static readonly schema = { type: 'PHYSICAL' };

  constructor(state: MaterialState = { type: 'PHYSICAL', ...CommonMaterialPropertyDefaults }) {
    super(state);
  }

  static create(baseColor?: number, roughness?: number, metalness?: number): MaterialComponent {
    const state: MaterialState = { type: 'PHYSICAL' };
    if (baseColor !== undefined) state.baseColor = baseColor;
    if (roughness !== undefined) state.roughness = roughness;
    if (metalness !== undefined) state.metalness = metalness;
    return new MaterialComponent(state);
  }

  /** Creates an invisible material that hides what is behind it. */
  static createOccluder(): MaterialComponent {
    return new MaterialComponent({ type: 'OCCLUDER' });
  }

  static createFromColor(baseColor: number): MaterialComponent {
    return new MaterialComponent({ type: 'PHYSICAL', baseColor });
  }

  static createFromMap(map: TextureReference): MaterialComponent {
    return new MaterialComponent({
      type: 'PHYSICAL',
      map,
      repeat: new Vector2(1, 1),
      transparent: false,
      doubleSided: false,
      wireframe: false,
    });
  }
}

registerComponent(MaterialComponent);
