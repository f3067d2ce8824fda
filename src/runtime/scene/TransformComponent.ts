import { Matrix4, Quaternion, Vector3 } from 'three';
import { OxlError } from '../errors/OxlError';
import { log } from '../logging/log';
import type { Scene } from './Scene';
import type { JsonDeserializer } from './serializer/JsonDeserializer';
import { registryInstance } from './serializer/SerializerRegistry';
import { assertSupported, SerializerVersions } from './serializer/SerializerVersions';
import { Transform } from './Transform';
import { TransformComponentBase, type TransformState } from './TransformComponentBase';
import type { EntityID } from './types';

const matrix = new Matrix4();
const targetMatrix = new Matrix4();

const setDirty = (component: TransformComponent) => component.setDirty();

/** Counts traversals of the parent chain. Each stamps the transforms it visits, to detect cycles. */
let traversalID = 0;

/** Positions an entity in the scene or relative to a parent. */
export class TransformComponent extends TransformComponentBase {
  static readonly className = 'TransformComponent';
  static readonly schema: TransformState = {
    transform: new Transform(),
    parent: null,
    coordinateSystem: null,
  };

  private _localMatrix: Matrix4 | null = null;
  private _localMatrixIsDirty = true;
  /** The parent id under which the scene has indexed this component. */
  private linkedTo: EntityID | null = null;
  /** Whether all descendants are already dirty in this frame, so the next change can skip them. */
  private isSubtreeDirty = false;
  private lastTraversalID = 0;

  constructor(state: Partial<TransformState> = {}) {
    const { transform = new Transform(), parent = null, coordinateSystem = null } = state;
    if (parent !== null && typeof parent !== 'number') {
      throw new OxlError(
        'Cannot instantiate new instance of TransformComponent. parent must either be null or an EntityID',
      );
    }
    super({ transform, parent, coordinateSystem });
    if (this.constructor !== TransformComponent) {
      throw new OxlError(
        `Cannot instantiate new child class of TransformComponentBase named ${this.constructor.name}.\n       Only TransformComponent can be instantiated`,
      );
    }
  }

  static createFromPosition(x: number, y: number, z: number): TransformComponent {
    const component = new TransformComponent();
    component._state.transform.position.set(x, y, z);
    return component;
  }

  getParent(): TransformComponent | null {
    const { parent } = this._state;
    if (parent === null) return null;
    return this._entity?.tryGetScene()?.tryGetEntityByID(parent)?.tryGet(TransformComponent) ?? null;
  }

  /** Unparenting keeps the world pose; parenting keeps the local pose. */
  setParent(newParent: TransformComponent | null): void {
    if (newParent === this) {
      throw new OxlError('[TransformComponent] Could not set parent. parent cannot be this');
    }
    if (newParent?.isDescendantOf(this)) {
      throw new OxlError('[TransformComponent] Could not set parent. parent is a descendant of this');
    }
    const id = newParent ? newParent.entity().id() : null;
    const { parent } = this._state;
    if (parent !== null && parent !== id) {
      this.getWorldMatrix(matrix);
      this.setMatrix(matrix);
      this.setParentID(null);
    }
    if (id !== null) this.setParentID(id);
  }

  /** Unparents from an entity that is no longer in the scene, and keeps the world pose. */
  detachFrom(removedParent: Matrix4): void {
    this.setMatrix(this.getLocalMatrix(matrix).premultiply(removedParent));
    this.setParentID(null);
  }

  setParentToCoordinateSystem(name: string): void {
    const scene = this.scene();
    const id = scene.getEntityIDForCoordinateSystem(name);
    this.setParent(id === null ? null : scene.getEntityByID(id).transform());
  }

  addChild(child: TransformComponent): void {
    if (child === this) {
      throw new OxlError('[TransformComponent] Could not add child. child cannot be this');
    }
    if (child.entity().scene() !== this.entity().scene()) {
      throw new Error(
        '[TransformComponent] Could not add child. child transform component must be in the same scene as this entity',
      );
    }
    child.setParent(this);
  }

  removeChild(child: TransformComponent): void {
    if (child._state.parent === this.entity().id()) child.setParent(null);
  }

  removeAllChildren(): void {
    this.forEachChild((child) => this.removeChild(child));
  }

  /** Iterates in reverse order, so the callback may remove the current child. */
  forEachChild(visit: (child: TransformComponent) => void): void {
    const children = this.children();
    if (!children) return;
    for (const child of [...children].reverse()) {
      if (children.has(child)) visit(child);
    }
  }

  childCount(): number {
    return this.children()?.size ?? 0;
  }

  getLocalMatrix(out: Matrix4): Matrix4 {
    return out.copy(this.localMatrix());
  }

  getWorldMatrix(out: Matrix4): Matrix4 {
    return this.getRelativeMatrix(null, out);
  }

  getWorldTransform(out: Transform): Transform {
    return this.getRelativeTransform(null, out);
  }

  /** Returns the matrix relative to the target entity, or to the world if `target` is null. */
  getRelativeMatrix(target: EntityID | null, out: Matrix4): Matrix4 {
    out.copy(this.localMatrix());
    traversalID++;
    this.lastTraversalID = traversalID;
    for (let parent = this.getParent(); parent; parent = parent.getParent()) {
      if (parent._entity?.id() === target) return out;
      // Concurrent edits on two devices can create a cycle.
      if (parent.lastTraversalID === traversalID) break;
      parent.lastTraversalID = traversalID;
      out.premultiply(parent.localMatrix());
    }
    if (!target) return out;
    const entity = this._entity?.tryGetScene()?.tryGetEntityByID(target);
    if (!entity) {
      log.warn(`requested (coordinate-system) entity ${target} not found.`);
      return out;
    }
    return out.premultiply(entity.transform().getMatrix(targetMatrix).invert());
  }

  getRelativeTransform(target: EntityID | null, out: Transform): Transform {
    return out.setMatrix(this.getRelativeMatrix(target, matrix));
  }

  getTransformInCoordinateSystem(out: Transform, name: string): Transform {
    if (!this._entity) {
      throw new OxlError(
        'Cannot getTransformInCoordinateSystem because this TransformComponent is not attached to an Entity',
      );
    }
    return this.getRelativeTransform(this.scene().getEntityIDForCoordinateSystem(name), out);
  }

  /** Whether an ancestor is not in the scene, so that this device does not know the world pose. */
  lacksAncestor(): boolean {
    traversalID++;
    let next: TransformComponent | null = this;
    while (next && next.lastTraversalID !== traversalID) {
      if (next._state.parent === null) return false;
      next.lastTraversalID = traversalID;
      next = next.getParent();
    }
    return next === null;
  }

  /** Interpolates position and rotation between two poses (alpha 0 to 1). The scale is unchanged. */
  smooth(from: { transform: Transform }, to: { transform: Transform }, alpha: number): void {
    const { position, quaternion } = this.getMutableState().transform;
    position.lerpVectors(from.transform.position, to.transform.position, alpha);
    quaternion.slerpQuaternions(from.transform.quaternion, to.transform.quaternion, alpha);
  }

  override setDirty(): void {
    this._localMatrixIsDirty = true;
    super.setDirty();
  }

  /** Marks descendants dirty, since their world transforms have changed too. */
  override _onSetDirty(): void {
    this.link();
    if (this.isSubtreeDirty) return;
    this.isSubtreeDirty = true;
    const children = this.children();
    if (!children) return;
    // Their states have not changed, so there is nothing to send.
    for (const child of children) child._changeHere(setDirty);
  }

  override _setDirtiness(isDirty: boolean): void {
    super._setDirtiness(isDirty);
    if (isDirty) return;
    this.isSubtreeDirty = false;
    // `parent` may have been assigned directly after `getMutableState`.
    this.link();
  }

  override _onEnterScene(): void {
    this.isSubtreeDirty = false;
    this.link();
  }

  override _onLeaveScene(scene: Scene): void {
    if (this.linkedTo !== null) scene._unlinkFromParent(this.linkedTo, this);
    this.linkedTo = null;
  }

  /** Indexes this component under its current parent. */
  private link(): void {
    const { parent } = this._state;
    if (parent === this.linkedTo) return;
    const scene = this._entity?.tryGetScene();
    if (!scene) return;
    if (this.linkedTo !== null) scene._unlinkFromParent(this.linkedTo, this);
    this.linkedTo = parent;
    if (parent === null) return;
    scene._linkToParent(parent, this);
    // The new ancestors have not marked this subtree dirty yet.
    let ancestor = this.getParent();
    while (ancestor?.isSubtreeDirty) {
      ancestor.isSubtreeDirty = false;
      ancestor = ancestor.getParent();
    }
  }

  private children(): ReadonlySet<TransformComponent> | undefined {
    return this._entity?._scene?._childTransforms(this._entity._id);
  }

  private isDescendantOf(other: TransformComponent): boolean {
    traversalID++;
    for (
      let parent = this.getParent();
      parent && parent.lastTraversalID !== traversalID;
      parent = parent.getParent()
    ) {
      if (parent === other) return true;
      parent.lastTraversalID = traversalID;
    }
    return false;
  }

  private localMatrix(): Matrix4 {
    this._localMatrix ??= new Matrix4();
    if (this._localMatrixIsDirty) {
      this._state.transform.getMatrix(this._localMatrix);
      this._localMatrixIsDirty = false;
    }
    return this._localMatrix;
  }
}

registryInstance.register(
  TransformComponent,
  (serializer, component) => {
    assertSupported(serializer);
    const { transform, parent, coordinateSystem } = component._state;
    serializer.serializeNonPrimitive('scale', transform.scale);
    serializer.serializeNonPrimitive('position', transform.position);
    serializer.serializeNonPrimitive('quaternion', transform.quaternion);
    serializer.serializeNumber('parent', parent);
    if (coordinateSystem) serializer.serializeString('coordinateSystem', coordinateSystem);
  },
  (deserializer) => {
    assertSupported(deserializer);
    return new TransformComponent({
      transform: new Transform({
        scale: deserializer.deserializeNonPrimitive('scale', Vector3),
        position: deserializer.deserializeNonPrimitive('position', Vector3),
        quaternion: deserializer.deserializeNonPrimitive('quaternion', Quaternion),
      }),
      parent: readParent(deserializer),
      coordinateSystem: deserializer.deserializeString('coordinateSystem', true) ?? null,
    });
  },
);

/** Early scene versions may contain an invalid parent, which is read as null. */
function readParent(deserializer: JsonDeserializer): EntityID | null {
  try {
    return deserializer.deserializeNumber('parent', true) ?? null;
  } catch (error) {
    if (deserializer.version === SerializerVersions.addedClassNames) return null;
    throw error;
  }
}
