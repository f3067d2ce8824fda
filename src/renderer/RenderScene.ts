import { Box3, Group, type Intersection, Matrix4, type Mesh, type Object3D, type Raycaster } from 'three';
import type { RenderedComponent } from './componentNames';
import { Entity, type RenderResources } from './Entity';
import { isVisible } from './isVisible';
import { reportWarning } from './reportWarning';
import { UNLIT } from './Surface';
import { type State, stringOf } from './states';
import { TransformTree } from './TransformTree';

const TRANSFORM: RenderedComponent = 'TransformComponent';
const SURROUNDINGS: ReadonlySet<string> = new Set(['SKYBOX', 'GROUND']);

/** The rendered form of a scene, built from component states as they are added and removed. */
export class RenderScene {
  readonly root = new Group();
  private readonly entities = new Map<number, Entity>();
  private readonly transforms = new TransformTree();
  private readonly changed = new Set<Entity>();
  /** The entities that change in every frame. */
  private readonly animated = new Set<Entity>();
  private readonly shadowCasters = new Set<Entity>();
  /** The entity that represents the camera's coordinate system. */
  private origin: number | undefined;
  private readonly toLocal = new Matrix4();
  private time = 0;
  /** Set when the frame differs from the last one, and when shadows may have changed. */
  hasChanged = true;
  hasMoved = true;

  constructor(
    private readonly resources: RenderResources,
    /** The name of the coordinate system in which the camera moves. */
    private readonly localSystem = '',
  ) {
    this.root.matrixAutoUpdate = false;
  }

  /** Whether a visible entity has ever had a lit material. */
  needsLight = false;

  get castsShadows(): boolean {
    return this.shadowCasters.size > 0;
  }

  /** Adds or updates a component's state. */
  setComponent(className: string, id: number, state: State): void {
    let entity = this.entities.get(id);
    if (!entity) {
      entity = new Entity(this.resources, this.onAssetLoaded);
      entity.object.userData.entityID = id;
      this.entities.set(id, entity);
      this.root.add(entity.object);
      entity.setWorldMatrix(undefined);
    }
    entity.setComponent(className, state);
    if (className === TRANSFORM) {
      this.transforms.set(id, state);
      const system = stringOf(state.coordinateSystem);
      if (system && system === this.localSystem) this.origin = id;
      else if (this.origin === id) this.origin = undefined;
    } else {
      this.changed.add(entity);
    }
  }

  /** Removes a component. An unknown one is ignored. */
  remove(className: string, id: number): void {
    const entity = this.entities.get(id);
    if (!entity) return;
    entity.remove(className);
    this.changed.add(entity);
    if (className === TRANSFORM) {
      this.transforms.remove(id);
      if (this.origin === id) this.origin = undefined;
      entity.setWorldMatrix(undefined);
      this.markMoved();
    }
    if (!entity.isEmpty) return;
    this.entities.delete(id);
    this.changed.delete(entity);
    this.animated.delete(entity);
    this.shadowCasters.delete(entity);
    entity.dispose();
    this.markMoved();
  }

  setTime(time: number): void {
    this.time = time;
  }

  setShown(shown: boolean): void {
    this.root.visible = shown;
    this.markMoved();
  }

  /** Reapplies a material type after its definition has changed. */
  refreshMaterials(type: string): void {
    for (const entity of this.entities.values()) {
      if (entity.materialType !== type) continue;
      entity.refreshMaterials();
      this.changed.add(entity);
    }
  }

  /** Applies pending changes before a frame is rendered. `halfHeight` is half the canvas height. */
  update(cloudTime: number, halfHeight: number): void {
    for (const entity of this.changed) {
      try {
        if (entity.refresh()) this.markMoved();
      } catch (error) {
        reportWarning('Failed to render an entity', error);
      }
      this.classify(entity);
    }
    this.changed.clear();
    this.transforms.update(this.applyTransform);
    this.updateOrigin();
    for (const entity of this.animated) {
      if (!entity.object.visible) continue;
      if (entity.animate(this.time)) this.markMoved();
      if (!entity.particles) continue;
      entity.particles.update(cloudTime, halfHeight);
      this.hasChanged = true;
    }
  }

  /** Returns the hits on visible entities, nearest first. Sky, ground and outlines are never hit. */
  raycast(raycaster: Raycaster): Intersection<Mesh>[] {
    const hits: Intersection<Mesh>[] = [];
    for (const entity of this.entities.values()) {
      if (!entity.isRendered || entity.isDeformed || SURROUNDINGS.has(entity.materialType)) continue;
      // A mesh tests its bounding sphere first.
      for (const mesh of entity.meshes) mesh.raycast(raycaster, hits);
    }
    return hits.filter(({ object }) => isVisible(object)).sort((a, b) => a.distance - b.distance);
  }

  /** Returns the bounds of an entity's meshes in its own coordinates, also while it is hidden. */
  boundsOf(id: number): Box3 {
    return this.entities.get(id)?.bounds() ?? new Box3();
  }

  /** Returns the id of the entity that owns a rendered object. */
  entityOf(object: Object3D): number | undefined {
    let node: Object3D | null = object;
    while (node && node.parent !== this.root) node = node.parent;
    return node?.userData.entityID;
  }

  dispose(): void {
    for (const entity of this.entities.values()) entity.dispose();
    this.entities.clear();
    this.animated.clear();
    this.shadowCasters.clear();
    this.root.removeFromParent();
  }

  private readonly classify = (entity: Entity): void => {
    if (entity.isAnimated) this.animated.add(entity);
    else this.animated.delete(entity);
    if (entity.castsShadow) this.shadowCasters.add(entity);
    else this.shadowCasters.delete(entity);
    this.needsLight ||= entity.isRendered && !UNLIT.has(entity.materialType);
  };

  private readonly onAssetLoaded = (entity: Entity): void => {
    this.classify(entity);
    this.markMoved();
  };

  private readonly applyTransform = (id: number): void => {
    const entity = this.entities.get(id);
    entity?.setWorldMatrix(this.transforms.world(id));
    if (entity?.isRendered) this.markMoved();
  };

  private updateOrigin(): void {
    const world = this.origin === undefined ? undefined : this.transforms.world(this.origin);
    if (world) this.toLocal.copy(world).invert();
    else this.toLocal.identity();
    if (this.toLocal.equals(this.root.matrix)) return;
    this.root.matrix.copy(this.toLocal);
    this.root.updateMatrixWorld(true);
    this.markMoved();
  }

  private markMoved(): void {
    this.hasChanged = true;
    this.hasMoved = true;
  }
}
