import {
  Color,
  DoubleSide,
  EquirectangularReflectionMapping,
  FrontSide,
  type Material,
  MeshBasicMaterial,
  MeshStandardMaterial,
  SRGBColorSpace,
  type Texture,
  Vector2,
  Vector3,
} from 'three';
import { keepLoading } from '#/loading/keepLoading';
import type { Assets, TextureUse } from './Assets';
import type { Definition, Materials } from './Materials';
import { MATERIAL_DEFAULTS } from './materialDefaults';
import { reportWarning } from './reportWarning';
import { modifiersOf, modifyShader } from './shading';
import { numberOf, objectOf, type State, stringOf } from './states';

const DEFAULTS: State = MATERIAL_DEFAULTS;

type SurfaceMaterial = MeshStandardMaterial | MeshBasicMaterial;

/** A component's texture fields, named as in three.js. */
const MAPS: ReadonlyArray<[field: string, use: 'colour' | 'data']> = [
  ['map', 'colour'],
  ['lightMap', 'colour'],
  ['aoMap', 'data'],
  ['emissiveMap', 'colour'],
  ['bumpMap', 'data'],
  ['normalMap', 'data'],
  ['displacementMap', 'data'],
  ['roughnessMap', 'data'],
  ['metalnessMap', 'data'],
  ['alphaMap', 'data'],
  ['envMap', 'colour'],
];

const color = new Color();

/** The placeholder for a material that is not created yet. */
const NONE = new MeshBasicMaterial();

/** The material types that are unlit and cast no shadows. */
export const UNLIT: ReadonlySet<string> = new Set(['UNLIT', 'OCCLUDER', 'SKYBOX']);

interface TextureSlot {
  uri: string;
  use: TextureUse;
  /** A copy of the shared texture with this material's repeat. */
  texture?: Texture;
  cancelLoading?: () => void;
}

/** The material that a component describes, alone or layered over a model's own material. */
export class Surface {
  material: SurfaceMaterial = NONE;
  private definition: Definition | undefined;
  private readonly uniforms: Record<string, { value: unknown }> = {};
  private readonly slots = new Map<string, TextureSlot>();
  private readonly repeat = new Vector2(1, 1);
  /** The model's own material, unless custom shader code replaces it. */
  private base: Partial<MeshStandardMaterial> | undefined;

  constructor(
    private readonly materials: Materials,
    private readonly assets: Assets,
    private readonly ownMaterial: Material | undefined,
    /** Called when a texture has loaded. */
    private readonly onLoaded: () => void,
  ) {}

  /** Updates the material. It is replaced only when the type changes. */
  apply(state: State): void {
    const definition = this.materials.get(stringOf(state.type));
    if (this.material === NONE || definition !== this.definition) {
      this.dispose();
      this.definition = definition;
      const modifierCount = Object.keys(modifiersOf(definition.fields) ?? {}).length;
      this.base = modifierCount ? undefined : (this.ownMaterial as Partial<MeshStandardMaterial> | undefined);
      this.material = this.createMaterial(definition);
    }
    this.setProperties(this.material, state, definition.fields);
    this.setUniforms(state, definition.fields);
    this.setMaps(this.material, state, definition.fields);
  }

  dispose(): void {
    for (const field of [...this.slots.keys()]) this.releaseMap(field);
    if (this.material !== NONE) this.material.dispose();
    this.material = NONE;
  }

  private createMaterial(definition: Definition): SurfaceMaterial {
    const type = stringOf(definition.fields.type);
    const own = this.base;
    if (UNLIT.has(type) || (own && !('roughness' in own) && !modifiersOf(definition.fields))) {
      return new MeshBasicMaterial({
        map: own?.map ?? null,
        vertexColors: own?.vertexColors ?? false,
        // Unlit colours are shown as given.
        toneMapped: false,
        colorWrite: type !== 'OCCLUDER',
      });
    }
    const material = own instanceof MeshStandardMaterial ? own.clone() : new MeshStandardMaterial();
    if (modifiersOf(definition.fields)) {
      material.onBeforeCompile = (shader) => {
        Object.assign(shader.uniforms, this.uniforms);
        modifyShader(shader, definition.fields);
      };
      material.customProgramCacheKey = () => definition.key;
    }
    return material;
  }

  private setProperties(material: SurfaceMaterial, state: State, fields: State): void {
    const own = this.base;
    // Most components carry every field, so only non-default values override a model's own material.
    const override = (name: string) => {
      const value = state[name] ?? fields[name];
      if (own && value === DEFAULTS[name]) return undefined;
      return value ?? (own ? undefined : DEFAULTS[name]);
    };
    const flag = (name: string, fallback: boolean) =>
      typeof override(name) === 'boolean' ? override(name) === true : fallback;

    material.color.setHex(numberOf(override('baseColor'), 0xffffff));
    if (own?.color) material.color.multiply(own.color);
    material.opacity = numberOf(override('opacity'), 1) * (own?.opacity ?? 1);
    if (material instanceof MeshStandardMaterial) {
      material.roughness = numberOf(override('roughness'), own?.roughness ?? 0.5);
      material.metalness = numberOf(override('metalness'), own?.metalness ?? 0.5);
      const emissive = override('emissive');
      if (typeof emissive === 'number') material.emissive.setHex(emissive);
      else if (own?.emissive instanceof Color) material.emissive.copy(own.emissive);
    }
    const map = this.slots.get('map')?.texture;
    const isDecal = map?.userData.hasAlpha === true;
    const transparent =
      isDecal || flag('transparent', own?.transparent ?? false) || override('alphaMode') === 'BLEND';
    // A decal lies flat on another surface and must not flicker against it.
    material.polygonOffset = isDecal;
    material.polygonOffsetFactor = -2;
    material.polygonOffsetUnits = -2;
    const side = flag('doubleSided', own?.side === DoubleSide) ? DoubleSide : FrontSide;
    if (transparent !== material.transparent || side !== material.side) material.needsUpdate = true;
    material.transparent = transparent;
    material.side = side;
    material.depthWrite = flag('depthWrite', own?.depthWrite ?? true);
    material.depthTest = flag('depthTest', own?.depthTest ?? true);
    material.wireframe = flag('wireframe', false);
    material.visible = flag('visible', true);
    if (fields.type !== 'SKYBOX') return;
    material.depthWrite = false;
    // Without its texture the sky would flash white.
    material.visible &&= material.map !== null;
  }

  private setUniforms(state: State, fields: State): void {
    for (const [name, type] of Object.entries(objectOf(fields.uniforms))) {
      const value = state[name] ?? fields[name];
      this.uniforms[name] ??= {
        value: type === 'float' ? 0 : type === 'vec2' ? new Vector2() : new Vector3(),
      };
      const uniform = this.uniforms[name];
      if (type === 'float') {
        uniform.value = numberOf(value, 0);
        continue;
      }
      const { x, y, z } = objectOf(value);
      const vector = (uniform.value as Vector3).set(numberOf(x, 0), numberOf(y, 0), numberOf(z, 0));
      // Uniform colours are sRGB, and lighting is linear. Fog is mixed in after the conversion back.
      if (type === 'vec3' && /color$/i.test(name) && name !== 'ourFogColor') {
        color.setRGB(vector.x, vector.y, vector.z, SRGBColorSpace);
        vector.set(color.r, color.g, color.b);
      }
    }
  }

  private setMaps(material: SurfaceMaterial, state: State, fields: State): void {
    const { x, y } = objectOf(state.repeat ?? fields.repeat);
    this.repeat.set(numberOf(x, 1), numberOf(y, 1));
    // A sky is seen from inside its sphere, which mirrors the texture.
    if (fields.type === 'SKYBOX') this.repeat.x *= -1;
    for (const [field, use] of MAPS) {
      if (!(field in material)) continue;
      const value = state[field] ?? fields[field];
      const uri = stringOf(value) || stringOf(objectOf(value).uri);
      const slot = this.slots.get(field);
      if (slot?.uri === uri) slot.texture?.repeat.copy(this.repeat);
      else if (slot || uri) {
        this.releaseMap(field);
        if (uri) this.acquireMap(material, field, { uri, use: this.ownMaterial ? `model ${use}` : use });
        else this.assignMap(material, field, (this.base as unknown as State | undefined)?.[field] ?? null);
      }
    }
  }

  private acquireMap(material: SurfaceMaterial, field: string, slot: TextureSlot): void {
    this.slots.set(field, slot);
    const { uri, use } = slot;
    slot.cancelLoading = keepLoading(() => this.assets.acquireTexture(uri, use), {
      onLoaded: (shared) => {
        slot.texture = shared.clone();
        slot.texture.repeat.copy(this.repeat);
        if (field === 'envMap') slot.texture.mapping = EquirectangularReflectionMapping;
        this.assignMap(material, field, slot.texture);
        this.onLoaded();
      },
      onFailed: (error) => reportWarning(`A texture is missing: ${uri}`, error),
      discard: () => this.assets.releaseTexture(uri, use),
    });
  }

  private releaseMap(field: string): void {
    const slot = this.slots.get(field);
    if (!slot) return;
    this.slots.delete(field);
    slot.cancelLoading?.();
    if (!slot.texture) return;
    slot.texture.dispose();
    this.assets.releaseTexture(slot.uri, slot.use);
  }

  private assignMap(material: SurfaceMaterial, field: string, texture: unknown): void {
    Object.assign(material, { [field]: texture });
    material.needsUpdate = true;
  }
}
