import { OxlError } from '../errors/OxlError';

type ShaderTypes = Record<string, string>;

/** A complete shader program, for Metal or for other backends. */
export type ShaderSource =
  | { metalShader: string | { uri: string }; vertexShaderName: string; fragmentShaderName: string }
  | { metalShader?: undefined; vertexShader: string; fragmentShader: string };

/** A material that entities can choose by its type. The renderers get it as it is. */
export interface MaterialDef {
  type: string;
  /** The shader types of the uniforms. An entity's `MaterialComponent` gives their values under the same names. */
  uniforms?: ShaderTypes;
  /** The same for values that each instance of an instanced geometry brings. */
  instancedUniforms?: ShaderTypes;
  /** Shader snippets keyed by injection point. */
  shaderModifiers?: Record<string, string>;
  shaderSource?: ShaderSource;
  /** Anything else is the default of a property or a uniform. */
  [property: string]: unknown;
}

/** In every library. */
export const BuiltInMaterialDefs: Record<string, MaterialDef> = {
  PHYSICAL: { type: 'PHYSICAL' },
  UNLIT: { type: 'UNLIT' },
  OCCLUDER: { type: 'OCCLUDER' },
  SKYBOX: { type: 'SKYBOX' },
  GROUND: {
    type: 'GROUND',
    uniforms: { ourFogDensity: 'float', ourFogColor: 'vec3', groundColor: 'vec3' },
    shaderModifiers: {
      WebIncludesFragment: `
      uniform vec3 groundColor;
    `,
      WebEntryPointFragmentColor: `
      diffuseColor.rgb = groundColor;
    `,
    },
  },
  PHYSICAL_FOG: { type: 'PHYSICAL_FOG', uniforms: { ourFogColor: 'vec3' } },
};

const ENTRY_POINTS = new Set([
  'IOSEntryPointGeometry',
  'IOSEntryPointSurface',
  'IOSEntryPointFragment',
  'IOSEntryPointLightingModel',
  'WebIncludesVertex',
  'WebEntryPointVertexPosition',
  'WebEntryPointVertexColor',
  'WebEntryPointVertexPost',
  'WebIncludesFragment',
  'WebEntryPointFragmentColor',
  'WebEntryPointPostFragment',
]);

// Imported shader files are often passed as the module wrapper by mistake, so errors include a hint.
const HINT = `\n${' '.repeat(28)}However, `;

function assertText(value: unknown, name: string): void {
  if (typeof value === 'string') return;
  const start = `[AssetLib] Expected a string for ${name} but received`;
  if (Array.isArray(value)) {
    if (typeof value[0] === 'string') {
      throw new OxlError(
        `${start} an Array instead.${HINT}the first element of the array is a string which could be the shader.`,
      );
    }
  } else if (hasUri(value)) {
    throw new OxlError(
      `${start} an object instead.${HINT}the object has a key 'uri' with a string value which could be the shader.`,
    );
  }
  throw new OxlError(`${start} ${typeof value} instead!`);
}

function hasUri(value: unknown): boolean {
  return typeof value === 'object' && value !== null && typeof (value as { uri?: unknown }).uri === 'string';
}

export function validateShaderModifiers(modifiers: object): void {
  for (const [entryPoint, source] of Object.entries(modifiers)) {
    if (!ENTRY_POINTS.has(entryPoint)) {
      throw new OxlError(`Invalid shader modifier entry point ${entryPoint}!`);
    }
    assertText(source, entryPoint);
  }
}

export function validateShaderSource(source: object): void {
  const fields = source as Record<string, unknown>;
  const { metalShader } = fields;
  if (metalShader) {
    if (typeof metalShader === 'object') assertText((metalShader as { uri?: unknown }).uri, 'uri');
    else assertText(metalShader, 'metalShader');
  }
  const names = metalShader ? ['vertexShaderName', 'fragmentShaderName'] : ['vertexShader', 'fragmentShader'];
  for (const name of names) assertText(fields[name], name);
}
