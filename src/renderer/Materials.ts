import { type State, stringOf } from './states';

const FOG_UNIFORMS = { ourFogColor: 'vec3', ourFogDensity: 'float' };

const BUILT_IN: State[] = [
  { type: 'PHYSICAL' },
  { type: 'UNLIT' },
  { type: 'OCCLUDER' },
  { type: 'SKYBOX', doubleSided: true, depthWrite: false },
  {
    type: 'GROUND',
    uniforms: { ...FOG_UNIFORMS, groundColor: 'vec3' },
    shaderModifiers: {
      WebIncludesFragment: 'uniform vec3 groundColor;',
      WebEntryPointFragmentColor: 'diffuseColor.rgb = groundColor;',
    },
  },
  { type: 'PHYSICAL_FOG', uniforms: FOG_UNIFORMS, ourFogDensity: 0.02 },
];

export interface Definition {
  fields: State;
  /** Changes with every new definition of the type. */
  key: string;
}

/**
 * The definitions of all material types. Layers send each definition only once, so this library is shared by all
 * scenes and never shrinks.
 */
export class Materials {
  private readonly definitions = new Map<string, Definition>();
  private count = 0;

  constructor() {
    for (const fields of BUILT_IN) this.define(fields);
  }

  define(fields: State): void {
    const type = stringOf(fields.type);
    this.definitions.set(type, { fields, key: `${type} ${this.count++}` });
  }

  /** Falls back to PHYSICAL for a type that is not defined yet. */
  get(type: string): Definition {
    return this.definitions.get(type) ?? (this.definitions.get('PHYSICAL') as Definition);
  }
}
