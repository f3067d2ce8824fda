import { type Body, type ContactMaterial, type Material, type Vec3, World } from 'cannon-es';
import type { Entity, Scene } from '#/runtime';
import { CannonComponent, type EntityBody } from './CannonComponent';
import { CannonContacts } from './CannonContacts';
import { BodyTypes } from './engineTypes';

export interface CannonWorldState {
  readonly world: World;
  readonly materials: Map<string, Material>;
  /** Keyed by the two material names, joined by "-". */
  readonly contactMaterials: Map<string, ContactMaterial>;
}

export function createWorld(gravity: Vec3): CannonWorldState {
  return { world: new World({ gravity }), materials: new Map(), contactMaterials: new Map() };
}

/** Adds the scene's new bodies to the world, and removes those whose component has left the scene. */
export function updateWorld({ world, materials }: CannonWorldState, scene: Scene): void {
  scene.forEachWithComponent(CannonComponent, (_, component) => {
    const { body } = component;
    if (body.component) return;
    body.component = component;
    body.material = materials.get(component.state().materialName ?? '') ?? world.defaultMaterial;
    world.addBody(body);
    component.syncToCannon();
  });
  for (let i = world.bodies.length - 1; i >= 0; i--) {
    const body = world.bodies[i] as EntityBody;
    if (body.component?.isAttached()) continue;
    body.component = null;
    world.removeBody(body);
  }
}

/** Advances the world by one step of `seconds`. */
export function stepWorld(world: World, seconds: number): CannonContacts {
  if (!world.bodies.some(canMove)) return CannonContacts.NONE;
  world.step(seconds);
  return world.contacts.length > 0 ? new CannonContacts(world.contacts) : CannonContacts.NONE;
}

/** Writes the dynamic bodies back into their entities. */
export function updateScene(scene: Scene): void {
  scene.forEachWithComponent(CannonComponent, writeBack);
}

function writeBack(_: Entity, component: CannonComponent): void {
  component.syncFromCannon();
}

function canMove({ type, velocity, angularVelocity }: Body): boolean {
  return type === BodyTypes.Dynamic || !velocity.isZero() || !angularVelocity.isZero();
}
