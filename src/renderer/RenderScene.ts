import { Box3, Group, type Intersection, Matrix4, type Mesh, type Object3D, type Raycaster } from 'three';
import type { RenderedComponent } from './componentNames';
import { isVisible } from './isVisible';
import { RenderNode, type RenderResources } from './RenderNode';
import { reportWarning } from './reportWarning';
import { UNLIT } from './Surface';
import { type State, stringOf } from './states';
import { TransformTree } from './TransformTree';

const TRANSFORM: RenderedComponent = 'TransformComponent';
const SURROUNDINGS: ReadonlySet<string> = new Set(['SKYBOX', 'GROUND']);

/** The rendered form of a scene, built from component states as they are added and removed. */
export class RenderScene {
  readonly root = new Group();
  private readonly nodes = new Map<number, RenderNode>();
  private readonly transforms = new TransformTree();
  private readonly changed = new Set<RenderNode>();
  /** The nodes that change in every frame. */
  private readonly animated = new Set<RenderNode>();
  private readonly shadowCasters = new Set<RenderNode>();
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
    let node = this.nodes.get(id);
    if (!node) {
      node = new RenderNode(this.resources, this.onAssetLoaded);
      node.object.userData.entityID = id;
      this.nodes.set(id, node);
      this.root.add(node.object);
      node.setWorldMatrix(undefined);
    }
    node.setComponent(className, state);
    if (className === TRANSFORM) {
      this.transforms.set(id, state);
      const system = stringOf(state.coordinateSystem);
      if (system && system === this.localSystem) this.origin = id;
      else if (this.origin === id) this.origin = undefined;
    } else {
      this.changed.add(node);
    }
  }

  /** Removes a component. An unknown one is ignored. */
  remove(className: string, id: number): void {
    const node = this.nodes.get(id);
    if (!node) return;
    node.remove(className);
    this.changed.add(node);
    if (className === TRANSFORM) {
      this.transforms.remove(id);
      if (this.origin === id) this.origin = undefined;
      node.setWorldMatrix(undefined);
      this.markMoved();
    }
    if (!node.isEmpty) return;
    this.nodes.delete(id);
    this.changed.delete(node);
    this.animated.delete(node);
    this.shadowCasters.delete(node);
    node.dispose();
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
    for (const node of this.nodes.values()) {
      if (node.materialType !== type) continue;
      node.refreshMaterials();
      this.changed.add(node);
    }
  }

  /** Applies pending changes before a frame is rendered. `halfHeight` is half the canvas height. */
  update(cloudTime: number, halfHeight: number): void {
    for (const node of this.changed) {
      try {
        if (node.refresh()) this.markMoved();
      } catch (error) {
        reportWarning('Failed to render an entity', error);
      }
      this.classify(node);
    }
    this.changed.clear();
    this.transforms.update(this.applyTransform);
    this.updateOrigin();
    for (const node of this.animated) {
      if (!node.object.visible) continue;
      if (node.animate(this.time)) this.markMoved();
      if (!node.particles) continue;
      node.particles.update(cloudTime, halfHeight);
      this.hasChanged = true;
    }
  }

  /** Returns the hits on visible entities, nearest first. Sky, ground and outlines are never hit. */
  raycast(raycaster: Raycaster): Intersection<Mesh>[] {
    const hits: Intersection<Mesh>[] = [];
    for (const node of this.nodes.values()) {
      if (!node.isRendered || node.isDeformed || SURROUNDINGS.has(node.materialType)) continue;
      // A mesh tests its bounding sphere first.
      for (const mesh of node.meshes) mesh.raycast(raycaster, hits);
    }
    return hits.filter(({ object }) => isVisible(object)).sort((a, b) => a.distance - b.distance);
  }

  /** Returns the bounds of an entity's meshes in its own coordinates, also while it is hidden. */
  boundsOf(id: number): Box3 {
    return this.nodes.get(id)?.bounds() ?? new Box3();
  }

  /** Returns the id of the entity that owns a rendered object. */
  entityOf(object: Object3D): number | undefined {
    let ancestor: Object3D | null = object;
    while (ancestor && ancestor.parent !== this.root) ancestor = ancestor.parent;
    return ancestor?.userData.entityID;
  }

  dispose(): void {
    for (const node of this.nodes.values()) node.dispose();
    this.nodes.clear();
    this.animated.clear();
    this.shadowCasters.clear();
    this.root.removeFromParent();
  }

  private readonly classify = (node: RenderNode): void => {
    if (node.isAnimated) this.animated.add(node);
    else this.animated.delete(node);
    if (node.castsShadow) this.shadowCasters.add(node);
    else this.shadowCasters.delete(node);
    this.needsLight ||= node.isRendered && !UNLIT.has(node.materialType);
  };

  private readonly onAssetLoaded = (node: RenderNode): void => {
    this.classify(node);
    this.markMoved();
  };

  private readonly applyTransform = (id: number): void => {
    const node = this.nodes.get(id);
    node?.setWorldMatrix(this.transforms.world(id));
    if (node?.isRendered) this.markMoved();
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
