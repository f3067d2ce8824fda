import type { Vector3 } from 'three';
import type { Entity } from '../../scene/Entity';
import type { Scene } from '../../scene/Scene';
import type { EntityID } from '../../scene/types';

interface Pose {
  parent: EntityID | null;
  position: Vector3;
}

/** How many edits of an entity may be in flight at the same time. */
const LATEST = 20;

const isEqual = (a: Vector3, b: Vector3) => a.distanceTo(b) < 1e-6;

/**
 * Knows from the edits alone where the entities may stand after them. Each edit has to give its entity a new position with
 * a positive y, and neither a rotation nor a scale.
 */
export class EditHistory {
  /** Each entity's latest poses, newest first. */
  private readonly poses = new Map<EntityID, Pose[]>();

  /** Call after each edit, with the editor's instance of the entity. */
  record(entity: Entity): void {
    const { parent, transform } = entity.transform().state();
    const pose = { parent, position: transform.position.clone() };
    this.poses.set(entity.id(), [pose, ...this.posesOf(entity.id())].slice(0, LATEST));
  }

  /** Describes the entities that stand where nobody has put them, or whose parents are missing. */
  findMisplaced(scene: Scene): string[] {
    const misplaced: string[] = [];
    for (const id of this.poses.keys()) {
      const entity = scene.tryGetEntityByID(id);
      if (!entity) continue;
      const { parent, transform } = entity.transform().state();
      const { position } = transform;
      const isPlaced =
        parent === null
          ? this.mayHaveStoodAt(id, position)
          : scene.tryGetEntityByID(parent) !== null &&
            this.posesOf(id).some((pose) => pose.parent === parent && isEqual(pose.position, position));
      if (!isPlaced) misplaced.push(`${entity.name()} at ${position.toArray()} in ${parent}`);
    }
    return misplaced;
  }

  /** Whether the entity may have stood there in the world, and so have stayed there when its parent was deleted. */
  private mayHaveStoodAt(id: EntityID, position: Vector3): boolean {
    return this.posesOf(id).some((pose) => {
      const rest = position.clone().sub(pose.position);
      return pose.parent === null
        ? isEqual(pose.position, position)
        : rest.y > 0 && this.mayHaveStoodAt(pose.parent, rest);
    });
  }

  private posesOf(id: EntityID): readonly Pose[] {
    return this.poses.get(id) ?? [];
  }
}
