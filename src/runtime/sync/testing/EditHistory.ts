import { isDeepStrictEqual } from 'node:util';
import type { Vector3 } from 'three';
import { MaterialComponent } from '../../render/MaterialComponent';
import { CoordinateSystemComponent } from '../../scene/CoordinateSystemComponent';
import type { Entity } from '../../scene/Entity';
import type { Scene } from '../../scene/Scene';
import type { EntityID } from '../../scene/types';

interface Pose {
  time: number;
  parent: EntityID | null;
  position: Vector3;
}

interface Material {
  time: number;
  /** Null after the material was detached. */
  state: object | null;
}

/** Of two edits made within this time on different devices, either may win: changes within 100 ms can share a stamp. */
const TIE_MS = 150;
/** How many poses are kept of each entity: a device may have seen any of them last when it deletes the entity. */
const KEPT = 50;
/** So many poses can be added up to almost any position, and trying them all would take too long. */
const MAX_SUMMED = 4;

const isEqual = (a: Vector3, b: Vector3) => a.distanceTo(b) < 1e-6;

/** The newest edits, any of which may have won. */
const latestOf = <T extends { time: number }>(edits: readonly T[]) =>
  edits.filter(({ time }) => time >= (edits[0]?.time ?? 0) - TIE_MS);

/**
 * Computes from the edits alone what the scene has to look like after them. An edit that moves an entity must give it a
 * new position with a z of 1, and neither a rotation nor a scale.
 */
export class EditHistory {
  // Newest first.
  private readonly poses = new Map<EntityID, Pose[]>();
  private readonly materials = new Map<EntityID, Material[]>();
  private readonly coordinateSystems = new Set<EntityID>();

  /** Call after moving an entity, with the editor's instance of it. */
  recordPose(entity: Entity): void {
    const { parent, transform } = entity.transform().state();
    if (entity.has(CoordinateSystemComponent)) this.coordinateSystems.add(entity.id());
    const pose = { time: Date.now(), parent, position: transform.position.clone() };
    this.poses.set(entity.id(), [pose, ...this.posesOf(entity.id())].slice(0, KEPT));
  }

  recordMaterial(entity: Entity): void {
    const state = entity.tryGet(MaterialComponent)?.state();
    const material = { time: Date.now(), state: state ? { ...state } : null };
    this.materials.set(entity.id(), [material, ...latestOf(this.materials.get(entity.id()) ?? [])]);
  }

  /**
   * Describes the entities that are not as the latest edits have left them. With `mayBeOld`, they may stand where any
   * edit has left them.
   */
  findFaults(scene: Scene, mayBeOld = false): string[] {
    const faults: string[] = [];
    for (const [id, all] of this.poses) {
      const entity = scene.tryGetEntityByID(id);
      if (!entity) continue;
      // The coordinate system of a departed device can come back as the store or another device last had it.
      const poses = mayBeOld || this.coordinateSystems.has(id) ? all : latestOf(all);
      const { parent, transform } = entity.transform().state();
      const isPlaced =
        parent === null
          ? this.mayStandAt(poses, transform.position, [id])
          : (mayBeOld || scene.tryGetEntityByID(parent) !== null) &&
            poses.some((pose) => pose.parent === parent && isEqual(pose.position, transform.position));
      if (!isPlaced) faults.push(`${entity.name()} is at ${transform.position.toArray()} in ${parent}`);
    }
    if (mayBeOld) return faults;
    for (const [id, materials] of this.materials) {
      const entity = scene.tryGetEntityByID(id);
      const state = entity?.tryGet(MaterialComponent)?.state() ?? null;
      if (entity && !latestOf(materials).some((material) => isDeepStrictEqual(material.state, state)))
        faults.push(`${entity.name()} has the material ${JSON.stringify(state)}`);
    }
    return faults;
  }

  /**
   * Whether an entity with one of these poses may stand there in the world. Its parent may have been deleted since, so
   * the position is the sum of as many poses as its z says. Where two entities are each other's parent, each counts
   * once or twice.
   */
  private mayStandAt(poses: readonly Pose[], position: Vector3, chain: readonly EntityID[]): boolean {
    if (position.z > MAX_SUMMED) return true;
    return poses.some((pose) => {
      const { parent } = pose;
      // The only device that had the entity may have lacked the coordinate system of its deleted parent.
      const lacksAncestor = chain.length > 1 && parent !== null && this.coordinateSystems.has(parent);
      const isTop = parent === null || chain.includes(parent) || lacksAncestor;
      if (isTop && isEqual(pose.position, position)) return true;
      const rest = position.clone().sub(pose.position);
      return parent !== null && rest.z > 0 && this.mayStandAt(this.posesOf(parent), rest, [...chain, parent]);
    });
  }

  private posesOf(id: EntityID): readonly Pose[] {
    return this.poses.get(id) ?? [];
  }
}
