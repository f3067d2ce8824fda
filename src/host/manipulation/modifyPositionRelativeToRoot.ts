/*
 * Lets a callback edit an entity's world position, then converts the result back to the parent's
 * space.
 */
import { Matrix4, Transform, type TransformComponent, Vector3 } from '#/runtime';

/**
 * Shared by all calls, so `change` must not call this function for another child: that would
 * overwrite the matrix still in use.
 */
const worldMatrix = new Matrix4();
const parentMatrix = new Matrix4();
const position = new Vector3();
const transform = new Transform();

/** Moves an entity in world space, regardless of its parent. `change` mutates the world position. */
export function modifyPositionRelativeToRoot(
  component: TransformComponent,
  change: (worldPosition: Vector3) => void,
): void {
  const parent = component.getParent();
  if (!parent) {
    // Without a parent, local and world space coincide, so the stored position is edited directly.
    change(component.getMutableState().transform.position);
    return;
  }
  component.getWorldMatrix(worldMatrix);
  change(position.setFromMatrixPosition(worldMatrix));
  // Replacing only the translation keeps world rotation and scale; local = inverse(parent world) ×
  // world.
  worldMatrix.setPosition(position).premultiply(parent.getWorldMatrix(parentMatrix).invert());
  component.setTransform(transform.setMatrix(worldMatrix));
}
