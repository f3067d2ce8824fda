import { Group, type Intersection, Matrix4, type Mesh, type Object3D, type Raycaster } from 'three';
import type { RenderedComponent } from './componentNames';
import { Entity, type Studio } from './Entity';
import { isVisible } from './isVisible';
import { reportWarning } from './reportWarning';
import { UNLIT } from './Surface';
import { type State, textOf } from './states';
import { TransformTree } from './TransformTree';

const TRANSFORM: RenderedComponent = 'TransformComponent';
const SURROUNDINGS: ReadonlySet<string> = new Set(['SKYBOX', 'GROUND']);

/** The rendered form of a scene, built from component states as they are added and removed. */
export class DrawnScene {
  readonly root = new Group();
  private readonly entities = new Map<number, Entity>();
  private readonly transforms = new TransformTree();
  private readonly changed = new Set<Entity>();
  /** The entities that change in every frame. */
  private readonly live = new Set<Entity>();
  private readonly solid = new Set<Entity>();
  /** The entity that represents the camera's coordinate system. */
  private origin: number | undefined;
  private readonly toLocal = new Matrix4();
  private time = 0;
  /** Set when the frame differs from the last one, and when shadows may have changed. */
  hasChanged = true;
  hasMoved = true;

  constructor(
    private readonly studio: Studio,
    /** The name of the coordinate system in which the camera moves. */
    private readonly localSystem = '',
  ) {
    this.root.matrixAutoUpdate = false;
  }

  /** Whether a visible entity has ever had a lit material. */
  needsLight = false;

  get throwsShadows(): boolean {
    return this.solid.size > 0;
  }

  /** Adds or updates a component's state. */
  put(className: string, id: number, state: State): void {
    let entity = this.entities.get(id);
    if (!entity) {
      entity = new Entity(this.studio, this.onArrival);
      entity.object.userData.entityID = id;
      this.entities.set(id, entity);
      this.root.add(entity.object);
      entity.place(undefined);
    }
    entity.put(className, state);
    if (className === TRANSFORM) {
      this.transforms.set(id, state);
      const system = textOf(state.coordinateSystem);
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
      entity.place(undefined);
      this.markMoved();
    }
    if (!entity.isEmpty) return;
    this.entities.delete(id);
    this.changed.delete(entity);
    this.live.delete(entity);
    this.solid.delete(entity);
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
  settle(cloudTime: number, pixels: number): void {
    for (const entity of this.changed) {
      try {
        if (entity.refresh()) this.markMoved();
      } catch (error) {
        reportWarning('Failed to render an entity', error);
      }
      this.sort(entity);
    }
    this.changed.clear();
    this.transforms.settle(this.place);
    this.settleOrigin();
    for (const entity of this.live) {
      if (!entity.object.visible) continue;
      if (entity.animate(this.time)) this.markMoved();
      if (!entity.particles) continue;
      entity.particles.update(cloudTime, pixels);
      this.hasChanged = true;
    }
  }

  /** Returns the hits on visible entities, nearest first. Sky, ground and outlines are never hit. */
  cast(raycaster: Raycaster): Intersection<Mesh>[] {
    const hits: Intersection<Mesh>[] = [];
    for (const entity of this.entities.values()) {
      if (!entity.isSeen || entity.isDeformed || SURROUNDINGS.has(entity.materialType)) continue;
      // A mesh tests its bounding sphere first.
      for (const mesh of entity.meshes) mesh.raycast(raycaster, hits);
    }
    return hits.filter(({ object }) => isVisible(object)).sort((a, b) => a.distance - b.distance);
  }

  /** Returns the id of the entity that owns a rendered object. */
  entityOf(part: Object3D): number | undefined {
    let at: Object3D | null = part;
    while (at && at.parent !== this.root) at = at.parent;
    return at?.userData.entityID;
  }

  dispose(): void {
    for (const entity of this.entities.values()) entity.dispose();
    this.entities.clear();
    this.live.clear();
    this.solid.clear();
    this.root.removeFromParent();
  }

  private readonly sort = (entity: Entity): void => {
    if (entity.isLive) this.live.add(entity);
    else this.live.delete(entity);
    if (entity.isSolid) this.solid.add(entity);
    else this.solid.delete(entity);
    this.needsLight ||= entity.isSeen && !UNLIT.has(entity.materialType);
  };

  private readonly onArrival = (entity: Entity): void => {
    this.sort(entity);
    this.markMoved();
  };

  private readonly place = (id: number): void => {
    const entity = this.entities.get(id);
    entity?.place(this.transforms.world(id));
    if (entity?.isSeen) this.markMoved();
  };

  private settleOrigin(): void {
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
