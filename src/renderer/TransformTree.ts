import { Matrix4, Quaternion, Vector3 } from 'three';
import { readTransform, type State } from './states';

const FRESH = 0;
const STALE = 1;
const SETTLING = 2;

interface Node {
  id: number;
  parent: number | undefined;
  local: Matrix4;
  world: Matrix4;
  state: typeof FRESH | typeof STALE | typeof SETTLING;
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
  private stale: Node[] = [];
  private readonly chain: Node[] = [];

  set(id: number, state: State): void {
    readTransform(state.transform, incoming, scratch);
    const parent = typeof state.parent === 'number' ? state.parent : undefined;
    let node = this.nodes.get(id);
    // Layers rewrite some transforms in every frame, which must not keep a still scene rendering.
    if (node && node.parent === parent && node.local.equals(incoming)) return;
    if (!node) {
      node = { id, parent: undefined, local: new Matrix4(), world: new Matrix4(), state: FRESH };
      this.nodes.set(id, node);
    }
    node.local.copy(incoming);
    if (parent !== node.parent) {
      this.leaveParent(node);
      node.parent = parent;
      if (parent !== undefined) {
        const siblings = this.children.get(parent);
        if (siblings) siblings.add(id);
        else this.children.set(parent, new Set([id]));
      }
    }
    this.mark(node);
  }

  remove(id: number): void {
    const node = this.nodes.get(id);
    if (!node) return;
    this.leaveParent(node);
    this.nodes.delete(id);
    for (const child of this.children.get(id) ?? NO_CHILDREN) {
      const left = this.nodes.get(child);
      if (left) this.mark(left);
    }
  }

  /** Returns the entity's world matrix as of the last `update`, or undefined if it has no transform. */
  world(id: number): Matrix4 | undefined {
    return this.nodes.get(id)?.world;
  }

  /** Updates the matrices, and calls `onMoved` for every entity that moved. */
  settle(moved: (id: number) => void): void {
    if (!this.stale.length) return;
    const stale = this.stale;
    this.stale = [];
    for (const node of stale) {
      this.place(node);
      moved(node.id);
    }
  }

  private leaveParent(node: Node): void {
    if (node.parent === undefined) return;
    const siblings = this.children.get(node.parent);
    siblings?.delete(node.id);
    if (!siblings?.size) this.children.delete(node.parent);
  }

  /** Marks the node and its descendants dirty. */
  private mark(node: Node): void {
    if (node.state !== FRESH) return;
    let next = this.stale.length;
    node.state = STALE;
    this.stale.push(node);
    for (; next < this.stale.length; next++) {
      for (const id of this.children.get((this.stale[next] as Node).id) ?? NO_CHILDREN) {
        const child = this.nodes.get(id);
        if (child?.state !== FRESH) continue;
        child.state = STALE;
        this.stale.push(child);
      }
    }
  }

  private place(node: Node): void {
    const { chain } = this;
    let above: Node | undefined = node;
    while (above?.state === STALE) {
      above.state = SETTLING;
      chain.push(above);
      above = above.parent === undefined ? undefined : this.nodes.get(above.parent);
    }
    let parent = above?.state === SETTLING ? undefined : above;
    for (let at = chain.pop(); at; at = chain.pop()) {
      if (parent) at.world.multiplyMatrices(parent.world, at.local);
      else at.world.copy(at.local);
      at.state = FRESH;
      parent = at;
    }
  }
}
