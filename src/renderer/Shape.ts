import { Group, type Material, Mesh, MeshStandardMaterial, type Object3D, SkinnedMesh } from 'three';
import { clone as cloneSkinned } from 'three/addons/utils/SkeletonUtils.js';
import { Instances } from './Instances';
import { OUTLINE } from './outline';
import type { State } from './states';

/** The default material of a bare geometry. */
export const DEFAULT_MATERIAL = new MeshStandardMaterial({ roughness: 0.5, metalness: 0.5 });

interface Part {
  mesh: Mesh;
  /** The mesh's own material; undefined for a bare geometry. */
  ownMaterial: Material | undefined;
  instances?: Instances;
}

/** One geometry or model of an entity, rendered once, or once per slot if instanced. */
export class Shape {
  readonly object = new Group();
  readonly parts: Part[] = [];
  readonly isInstanced: boolean;
  private readonly outlines: Mesh[] = [];

  constructor(
    /** The geometry or model as it was loaded: shared, so it is never changed. */
    source: Object3D,
    instancedUniforms: State | undefined,
  ) {
    this.isInstanced = instancedUniforms !== undefined;
    if (instancedUniforms) {
      source.updateMatrixWorld(true);
      source.traverse((node) => {
        if (!(node instanceof Mesh)) return;
        const instances = new Instances(node, node.matrixWorld.clone(), instancedUniforms);
        this.parts.push({ mesh: instances.mesh, ownMaterial: ownMaterial(node), instances });
        this.object.add(instances.mesh);
      });
      return;
    }
    const copy = hasSkin(source) ? cloneSkinned(source) : source.clone();
    copy.traverse((node) => {
      if (node instanceof Mesh) this.parts.push({ mesh: node, ownMaterial: ownMaterial(node) });
    });
    this.object.add(copy);
  }

  updateInstances(state: State, uniforms: State): void {
    for (const part of this.parts) {
      if (!part.instances?.update(state, uniforms)) continue;
      this.object.remove(part.mesh);
      const { material, castShadow, receiveShadow, renderOrder } = part.mesh;
      part.mesh = Object.assign(part.instances.mesh, { material, castShadow, receiveShadow, renderOrder });
      this.object.add(part.mesh);
    }
  }

  setOutlined(outlined: boolean): void {
    if (outlined === this.outlines.length > 0) return;
    for (const outline of this.outlines.splice(0)) outline.removeFromParent();
    if (!outlined || this.isInstanced) return;
    for (const { mesh } of this.parts) {
      const outline = new Mesh(mesh.geometry, OUTLINE);
      this.outlines.push(outline);
      mesh.add(outline);
    }
  }

  dispose(): void {
    this.object.removeFromParent();
    for (const { instances } of this.parts) instances?.dispose();
  }
}

export function bareMesh(geometry: Mesh['geometry']): Mesh {
  return new Mesh(geometry, DEFAULT_MATERIAL);
}

function ownMaterial({ material }: Mesh): Material | undefined {
  const first = Array.isArray(material) ? material[0] : material;
  return first === DEFAULT_MATERIAL ? undefined : first;
}

function hasSkin(source: Object3D): boolean {
  let found = false;
  source.traverse((node) => {
    found ||= node instanceof SkinnedMesh;
  });
  return found;
}
