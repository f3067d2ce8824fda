import type { Mesh, Object3D } from 'three';

/** Whether a mesh is rendered. three.js ray casts also hit hidden meshes, so casts must check this. */
export function isVisible(mesh: Mesh): boolean {
  for (let at: Object3D | null = mesh; at; at = at.parent) if (!at.visible) return false;
  return Array.isArray(mesh.material) || mesh.material.visible;
}
