import { ContactMaterial as EngineContactMaterial, Material } from 'cannon-es';
import { OxlError } from '#/runtime/errors/OxlError';
import { CONTACT_OPTION_NAMES, type ContactOptions, DEFAULT_CONTACT_OPTIONS } from './ContactMaterial';
import type { CannonWorldState } from './world';

function hasMaterial({ materials }: CannonWorldState, name: string): boolean {
  return materials.has(name);
}

function getMaterial({ materials }: CannonWorldState, name: string): Material {
  const material = materials.get(name);
  if (!material) throw new OxlError(`The material "${name}" is not registered`);
  return material;
}

/** The engine keeps no list of materials: only bodies and contact materials reference them. */
function registerMaterial(state: CannonWorldState, name: string): Material {
  if (hasMaterial(state, name)) throw new OxlError(`The material "${name}" is already registered`);
  const material = new Material(name);
  state.materials.set(name, material);
  return material;
}

function registerContactMaterial(
  state: CannonWorldState,
  m1: string,
  m2: string,
  options: ContactOptions,
): void {
  const filled = { ...DEFAULT_CONTACT_OPTIONS };
  for (const name of CONTACT_OPTION_NAMES) filled[name] = options[name] ?? filled[name];
  const contactMaterial = new EngineContactMaterial(getMaterial(state, m1), getMaterial(state, m2), filled);
  const key = `${m1}-${m2}`;
  if (state.contactMaterials.has(key))
    throw new OxlError(`The contact material "${key}" is already registered`);
  state.world.addContactMaterial(contactMaterial);
  state.contactMaterials.set(key, contactMaterial);
}

/** Operations on the named materials of a world. */
export const materialUtils = { hasMaterial, getMaterial, registerMaterial, registerContactMaterial };
