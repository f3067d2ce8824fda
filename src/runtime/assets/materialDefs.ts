import { OxlError } from '../errors/OxlError';

type ShaderTypes = Record<string, string>;

/** A complete shader program, for Metal or for other backends. */
type ShaderSource =
  | { metalShader: string | { uri: string }; vertexShaderName: string; fragmentShaderName: string }
  | { metalShader?: undefined; vertexShader: string; fragmentShader: string };

/** A material that entities select by type. Passed to the renderers unchanged. */
export interface MaterialDef {
  type: string;
  /** Shader type of each uniform. An entity's `MaterialComponent` supplies the values under the same names. */
  uniforms?: ShaderTypes;
  /** Shader type of each per-instance uniform of an instanced geometry. */
  instancedUniforms?: ShaderTypes;
  /** Shader snippets keyed by injection point. */
  shaderModifiers?: Record<string, string>;
  shaderSource?: ShaderSource;
  /** Any other key is the default value of a property or uniform. */
  [property: string]: unknown;
}

/** Materials included in every asset library. */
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

function assertString(value: unknown, name: string): void {
  if (typeof value === 'string') return;
  const prefix = `[AssetLib] Expected a string for ${name} but received`;
  if (Array.isArray(value)) {
    if (typeof value[0] === 'string') {
      throw new OxlError(
        `${prefix} an Array instead.${HINT}the first element of the array is a string which could be the shader.`,
      );
    }
  } else if (hasUri(value)) {
    throw new OxlError(
      `${prefix} an object instead.${HINT}the object has a key 'uri' with a string value which could be the shader.`,
    );
  }
  throw new OxlError(`${prefix} ${typeof value} instead!`);
}

function hasUri(value: unknown): boolean {
  return typeof value === 'object' && value !== null && typeof (value as { uri?: unknown }).uri === 'string';
}

export function validateShaderModifiers(modifiers: object): void {
  for (const [entryPoint, source] of Object.entries(modifiers)) {
    if (!ENTRY_POINTS.has(entryPoint)) {
      throw new OxlError(`Invalid shader modifier entry point ${entryPoint}!`);
    }
    assertString(source, entryPoint);
  }
}

export function validateShaderSource(source: object): void {
  const fields = source as Record<string, unknown>;
  const { metalShader } = fields;
  if (metalShader) {
    if (typeof metalShader === 'object') assertString((metalShader as { uri?: unknown }).uri, 'uri');
    else assertString(metalShader, 'metalShader');
  }
  const names = metalShader ? ['vertexShaderName', 'fragmentShaderName'] : ['vertexShader', 'fragmentShader'];
  for (const name of names) assertString(fields[name], name);
}
