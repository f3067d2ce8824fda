import { Matrix4, Quaternion, Vector3 } from 'three';
import { readTransform, type State } from './states';

const CLEAN = 0;
const DIRTY = 1;
const UPDATING = 2;

interface Node {
  id: number;
  parent: number | undefined;
  local: Matrix4;
  world: Matrix4;
  state: typeof CLEAN | typeof DIRTY | typeof UPDATING;
}

const scratch = { position: new Vector3(), quaternion: new Quaternion(), scale: new Vector3() };
const incoming = new Matrix4();
const NO_CHILDREN: ReadonlySet<number> = new Set();

/**
 * The transforms of a scene's entities. Parents are referenced by id, since one may arrive after its children or
 * never. A cycle, which a peer can send, is broken where it closes.
 */
export class TransformTree {
  private readonly nodes = new Map<number, Node>();
  private readonly children = new Map<number, Set<number>>();
  private dirty: Node[] = [];
  private readonly chain: Node[] = [];

  set(id: number, state: State): void {
    readTransform(state.transform, incoming, scratch);
    const parent = typeof state.parent === 'number' ? state.parent : undefined;
    let node = this.nodes.get(id);
    // Layers rewrite some transforms in every frame, which must not keep a still scene rendering.
    if (node && node.parent === parent && node.local.equals(incoming)) return;
    if (!node) {
      node = { id, parent: undefined, local: new Matrix4(), world: new Matrix4(), state: CLEAN };
      this.nodes.set(id, node);
    }
    node.local.copy(incoming);
    if (parent !== node.parent) {
      this.detachFromParent(node);
      node.parent = parent;
      if (parent !== undefined) {
        const siblings = this.children.get(parent);
        if (siblings) siblings.add(id);
        else this.children.set(parent, new Set([id]));
      }
    }
    this.markDirty(node);
  }

  remove(id: number): void {
    const node = this.nodes.get(id);
    if (!node) return;
    this.detachFromParent(node);
    this.nodes.delete(id);
    for (const child of this.children.get(id) ?? NO_CHILDREN) {
      const orphan = this.nodes.get(child);
      if (orphan) this.markDirty(orphan);
    }
  }

  /** Returns the entity's world matrix as of the last `update`, or undefined if it has no transform. */
  world(id: number): Matrix4 | undefined {
    return this.nodes.get(id)?.world;
  }

  /** Updates the matrices, and calls `onMoved` for every entity that moved. */
  update(onMoved: (id: number) => void): void {
    if (!this.dirty.length) return;
    const dirty = this.dirty;
    this.dirty = [];
    for (const node of dirty) {
      this.updateWorldMatrix(node);
      onMoved(node.id);
    }
  }

  private detachFromParent(node: Node): void {
    if (node.parent === undefined) return;
    const siblings = this.children.get(node.parent);
    siblings?.delete(node.id);
    if (!siblings?.size) this.children.delete(node.parent);
  }

  /** Marks the node and its descendants dirty. */
  private markDirty(node: Node): void {
    if (node.state !== CLEAN) return;
    let next = this.dirty.length;
    node.state = DIRTY;
    this.dirty.push(node);
    for (; next < this.dirty.length; next++) {
      for (const id of this.children.get((this.dirty[next] as Node).id) ?? NO_CHILDREN) {
        const child = this.nodes.get(id);
        if (child?.state !== CLEAN) continue;
        child.state = DIRTY;
        this.dirty.push(child);
      }
    }
  }

  private updateWorldMatrix(node: Node): void {
    const { chain } = this;
    let ancestor: Node | undefined = node;
    while (ancestor?.state === DIRTY) {
      ancestor.state = UPDATING;
      chain.push(ancestor);
      ancestor = ancestor.parent === undefined ? undefined : this.nodes.get(ancestor.parent);
    }
    let parent = ancestor?.state === UPDATING ? undefined : ancestor;
    for (let current = chain.pop(); current; current = chain.pop()) {
      if (parent) current.world.multiplyMatrices(parent.world, current.local);
      else current.world.copy(current.local);
      current.state = CLEAN;
      parent = current;
    }
  }
}
