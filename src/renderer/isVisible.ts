import type { Mesh, Object3D } from 'three';

/** Whether a mesh is rendered. three.js ray casts also hit hidden meshes, so casts must check this. */
export function isVisible(mesh: Mesh): boolean {
  for (let node: Object3D | null = mesh; node; node = node.parent) if (!node.visible) return false;
  return Array.isArray(mesh.material) || mesh.material.visible;
}
