import {
  type AnimationClip,
  AnimationMixer,
  Box3,
  Group,
  type Light,
  type Material,
  Matrix4,
  type Mesh,
  MeshBasicMaterial,
} from 'three';
import { keepLoading } from '#/loading/keepLoading';
import type { Assets } from './Assets';
import type { RenderedComponent } from './componentNames';
import { LIGHTS, setLight } from './lights';
import { PLACE_RENDER_ORDER } from './loadPlaceMesh';
import type { Materials } from './Materials';
import { Particles } from './Particles';
import type { PointCloud } from './PointCloud';
import { reportWarning } from './reportWarning';
import { DEFAULT_MATERIAL, Shape } from './Shape';
import { Surface, UNLIT } from './Surface';
import { modifiersOf } from './shading';
import { bodyKey, hasBody, loadSource, readySource, type Source } from './sources';
import { numberOf, objectOf, readVector, type State, stringOf } from './states';

/** The resources that all scenes of a view share. */
export interface RenderResources {
  readonly assets: Assets;
  readonly materials: Materials;
  readonly cloud: PointCloud;
  /** The bit of this view in the mask of a `VisibleComponent`. */
  readonly viewBit: number;
}

const MATERIAL: RenderedComponent = 'MaterialComponent';
const INSTANCES: RenderedComponent = 'InstancedGeometryComponent';
const PARTICLES: RenderedComponent = 'ParticleSystemComponent';
const ANIMATION: RenderedComponent = 'AnimationMixerComponent';
const OUTLINE: RenderedComponent = 'OutlineComponent';
const RENDER_STATE: RenderedComponent = 'RenderStateComponent';

const SKY_RENDER_ORDER = PLACE_RENDER_ORDER - 1;

interface Body {
  key: string;
  source?: Source;
  shape?: Shape;
  cancelLoading?: () => void;
}

/** The rendered form of one entity: its meshes, lights and particles. */
export class RenderNode {
  readonly object = new Group();
  private readonly states = new Map<string, State>();
  private readonly dirty = new Set<string>();
  private readonly bodies = new Map<string, Body>();
  private readonly surfaces = new Map<Material | undefined, Surface>();
  private readonly lights = new Map<string, Light>();
  private mixer: AnimationMixer | undefined;
  particles: Particles | undefined;
  /** The meshes of its bodies, without outlines. */
  meshes: readonly Mesh[] = [];

  constructor(
    private readonly resources: RenderResources,
    /** Called when an asset has finished loading. */
    private readonly onLoaded: (node: RenderNode) => void,
  ) {
    this.object.matrixAutoUpdate = false;
  }

  get isEmpty(): boolean {
    return this.states.size === 0;
  }

  /** Whether it changes in every frame. */
  get isAnimated(): boolean {
    return this.mixer !== undefined || this.particles?.points.visible === true;
  }

  /** Whether its shader moves the vertices, so that a ray would hit a surface that is not on screen. */
  get isDeformed(): boolean {
    const modifiers = objectOf(this.resources.materials.get(this.materialType).fields.shaderModifiers);
    return 'WebEntryPointVertexPosition' in modifiers;
  }

  /** Whether it can cast a shadow. */
  get castsShadow(): boolean {
    return this.object.visible && this.meshes.some((mesh) => mesh.castShadow);
  }

  /** Whether it is visible and has something to render. */
  get isRendered(): boolean {
    return this.object.visible && this.object.children.length > 0;
  }

  get materialType(): string {
    return stringOf(this.states.get(MATERIAL)?.type);
  }

  /** In its own coordinates. */
  bounds(): Box3 {
    const bounds = new Box3();
    const toLocal = new Matrix4().copy(this.object.matrixWorld).invert();
    const matrix = new Matrix4();
    for (const { geometry, matrixWorld } of this.meshes) {
      if (!geometry.boundingBox) geometry.computeBoundingBox();
      const box = new Box3().copy(geometry.boundingBox as Box3);
      // In one step: the box around a turned box is larger.
      bounds.union(box.applyMatrix4(matrix.multiplyMatrices(toLocal, matrixWorld)));
    }
    return bounds;
  }

  setComponent(className: string, state: State): void {
    this.states.set(className, state);
    this.dirty.add(className);
  }

  remove(className: string): void {
    if (this.states.delete(className)) this.dirty.add(className);
  }

  setWorldMatrix(world: Matrix4 | undefined): void {
    if (world) this.object.matrix.copy(world);
    else this.object.matrix.identity();
    this.object.updateMatrixWorld(true);
  }

  /** Applies component changes since the last call. Returns whether the frame may have changed. */
  refresh(): boolean {
    const wasRendered = this.isRendered;
    const dirty = new Set(this.dirty);
    this.dirty.clear();
    let bodiesChanged = false;
    for (const className of dirty) {
      if (hasBody(className)) bodiesChanged = this.refreshBody(className) || bodiesChanged;
      else if (LIGHTS.has(className)) this.refreshLight(className);
    }
    if (dirty.has(INSTANCES)) bodiesChanged = this.rebuildShapes() || bodiesChanged;
    if (bodiesChanged || dirty.has(MATERIAL) || dirty.has(RENDER_STATE)) this.applyMaterials();
    if (bodiesChanged || dirty.has(MATERIAL) || dirty.has(INSTANCES)) this.updateInstances();
    if (bodiesChanged || dirty.has(ANIMATION)) this.prepareAnimation();
    if (bodiesChanged || dirty.has(OUTLINE)) this.updateOutline();
    if (dirty.has(PARTICLES)) this.refreshParticles();
    if (dirty.has('VisibleComponent')) {
      const { visible, mask } = this.states.get('VisibleComponent') ?? {};
      this.object.visible = visible !== false && (numberOf(mask, -1) & this.resources.viewBit) !== 0;
    }
    this.object.updateMatrixWorld(true);
    dirty.delete('VisibleComponent');
    // The scene tracks transform changes itself.
    dirty.delete('TransformComponent');
    return wasRendered !== this.isRendered || (wasRendered && dirty.size > 0);
  }

  /** Reapplies the material after its type's definition has changed. */
  refreshMaterials(): void {
    this.dirty.add(MATERIAL);
  }

  /**
   * Poses the animations from the scene time alone, so that all users in a room see the same. Returns whether
   * anything moved.
   */
  animate(time: number): boolean {
    const { mixer } = this;
    if (!mixer) return false;
    let hasMoved = false;
    const { actions, startTimes } = this.states.get(ANIMATION) ?? {};
    for (const clip of this.clips()) {
      const action = mixer.clipAction(clip);
      const playing = objectOf(actions)[clip.name] === true;
      if (!playing && !action.isRunning()) continue;
      hasMoved = true;
      action.paused = !playing;
      if (!playing) continue;
      action.play();
      const elapsed = time - numberOf(objectOf(startTimes)[clip.name], 0);
      action.time = clip.duration > 0 ? ((elapsed % clip.duration) + clip.duration) % clip.duration : 0;
    }
    if (!hasMoved) return false;
    mixer.update(0);
    this.object.updateMatrixWorld(true);
    return true;
  }

  dispose(): void {
    for (const body of this.bodies.values()) this.disposeBody(body);
    for (const surface of this.surfaces.values()) surface.dispose();
    for (const light of this.lights.values()) light.dispose();
    this.particles?.dispose();
    this.object.removeFromParent();
    this.bodies.clear();
  }

  /** Returns true if the body was replaced synchronously. */
  private refreshBody(className: string): boolean {
    const state = this.states.get(className);
    const key = state ? bodyKey(className, state, this.resources.assets) : '';
    let body = this.bodies.get(className);
    if (!state || !key) {
      this.bodies.delete(className);
      if (body) this.disposeBody(body);
      return body !== undefined;
    }
    if (body?.key === key) {
      this.applyScale(className, body);
      return false;
    }
    if (!body) {
      body = { key };
      this.bodies.set(className, body);
    }
    body.key = key;
    const ready = readySource(className, state);
    if (ready) this.setBodySource(className, body, ready);
    else this.loadBody(className, body, state);
    return ready !== undefined;
  }

  /** The previous body stays until the new one has loaded. */
  private loadBody(className: string, body: Body, state: State): void {
    body.cancelLoading?.();
    body.cancelLoading = keepLoading(() => loadSource(className, state, this.resources.assets), {
      onLoaded: (source) => {
        this.setBodySource(className, body, source);
        this.applyMaterials();
        this.updateInstances();
        this.prepareAnimation();
        this.updateOutline();
        this.object.updateMatrixWorld(true);
        this.onLoaded(this);
      },
      onFailed: (error) => reportWarning('A model of the scene is missing', error),
      discard: (source) => source.release(),
    });
  }

  private setBodySource(className: string, body: Body, source: Source): void {
    this.disposeBody(body);
    body.source = source;
    body.shape = new Shape(source.object, this.instancedUniforms());
    this.object.add(body.shape.object);
    this.applyScale(className, body);
  }

  /** A model has a scale of its own, on top of that of its entity. */
  private applyScale(className: string, { shape }: Body): void {
    if (shape) readVector(this.states.get(className)?.scale, 1, shape.object.scale);
  }

  private disposeBody(body: Body): void {
    body.cancelLoading?.();
    body.shape?.dispose();
    body.source?.release();
    body.shape = undefined;
    body.source = undefined;
  }

  /** Rebuilds the shapes when the entity becomes or stops being instanced. */
  private rebuildShapes(): boolean {
    const uniforms = this.instancedUniforms();
    let changed = false;
    for (const [className, body] of this.bodies) {
      if (!body.source || !body.shape) continue;
      if (body.shape.isInstanced === (uniforms !== undefined)) continue;
      body.shape.dispose();
      body.shape = new Shape(body.source.object, uniforms);
      this.object.add(body.shape.object);
      this.applyScale(className, body);
      changed = true;
    }
    return changed;
  }

  private instancedUniforms(): State | undefined {
    if (!this.states.has(INSTANCES)) return undefined;
    return objectOf(this.resources.materials.get(this.materialType).fields.instancedUniforms);
  }

  /** A texture can make a material transparent or visible. */
  private readonly onTextureLoaded = (): void => {
    this.applyMaterials();
    this.onLoaded(this);
  };

  private applyMaterials(): void {
    const state = this.states.get(MATERIAL);
    const { materials, assets } = this.resources;
    const used = new Set<Material | undefined>();
    const modified =
      state !== undefined && modifiersOf(materials.get(this.materialType).fields) !== undefined;
    for (const { shape } of this.bodies.values()) {
      for (const { mesh, ownMaterial } of shape?.parts ?? []) {
        if (state) {
          let surface = this.surfaces.get(ownMaterial);
          if (!surface) {
            surface = new Surface(materials, assets, ownMaterial, this.onTextureLoaded);
            this.surfaces.set(ownMaterial, surface);
          }
          if (!used.has(ownMaterial)) surface.apply(state);
          used.add(ownMaterial);
          mesh.material = surface.material;
        } else {
          mesh.material = ownMaterial ?? DEFAULT_MATERIAL;
        }
        // A model can be unlit by itself.
        const isUnlit = state ? UNLIT.has(this.materialType) : mesh.material instanceof MeshBasicMaterial;
        // Custom shader code may move the surface away from its shadow.
        mesh.castShadow = !mesh.material.transparent && !isUnlit && !modified;
        mesh.receiveShadow = mesh.castShadow;
        // An occluder must render before what it hides.
        mesh.renderOrder = mesh.material.colorWrite
          ? numberOf(this.states.get(RENDER_STATE)?.renderOrder, 0)
          : -1;
        if (this.materialType === 'SKYBOX') mesh.renderOrder = SKY_RENDER_ORDER;
      }
    }
    for (const [ownMaterial, surface] of this.surfaces) {
      if (used.has(ownMaterial)) continue;
      surface.dispose();
      this.surfaces.delete(ownMaterial);
    }
  }

  private updateInstances(): void {
    const state = this.states.get(INSTANCES);
    const uniforms = this.instancedUniforms();
    const shapes = [...this.bodies.values()].flatMap(({ shape }) => shape ?? []);
    if (state && uniforms) for (const shape of shapes) shape.updateInstances(state, uniforms);
    // After the update, which may replace an instanced mesh with a larger one.
    this.meshes = shapes.flatMap(({ parts }) => parts.map(({ mesh }) => mesh));
  }

  private updateOutline(): void {
    for (const { shape } of this.bodies.values()) shape?.setOutlined(this.states.has(OUTLINE));
  }

  private refreshLight(className: string): void {
    const state = this.states.get(className);
    let light = this.lights.get(className);
    if (state && !light) {
      light = LIGHTS.get(className)?.() as Light;
      this.lights.set(className, light);
      this.object.add(light);
    }
    if (state && light) setLight(light, state);
    if (state || !light) return;
    this.lights.delete(className);
    light.removeFromParent();
    light.dispose();
  }

  private refreshParticles(): void {
    const state = this.states.get(PARTICLES);
    if (state) {
      if (!this.particles) {
        this.particles = new Particles(this.resources.cloud);
        this.object.add(this.particles.points);
      }
      this.particles.apply(state);
      return;
    }
    this.particles?.points.removeFromParent();
    this.particles?.dispose();
    this.particles = undefined;
  }

  private prepareAnimation(): void {
    this.mixer?.stopAllAction();
    const shape = this.bodies.get('GLTFModelComponent')?.shape;
    const animated = shape && !shape.isInstanced && this.states.has(ANIMATION) && this.clips().length > 0;
    if (!animated) this.mixer = undefined;
    else if (this.mixer?.getRoot() !== shape.object) this.mixer = new AnimationMixer(shape.object);
  }

  private clips(): readonly AnimationClip[] {
    return this.bodies.get('GLTFModelComponent')?.source?.animations ?? [];
  }
}
