import type { State } from './states';

/** WebGL guarantees 16 attributes. The standard shader declares position, normal, uv and the four of `instanceMatrix`. */
const FREE_ATTRIBUTES = 9;

/** The attribute "instanceP0" carries the value "p0" of each instance. */
const declaredName = (name: string) => `instance${name.charAt(0).toUpperCase()}${name.slice(1)}`;

/** Where the attributes run out, a vec2 takes the place of `uv`: drivers count that one even when it is unused. */
function uniformInUv(uniforms: State): string | undefined {
  const names = Object.keys(uniforms);
  return names.length > FREE_ATTRIBUTES ? names.find((name) => uniforms[name] === 'vec2') : undefined;
}

/** The geometry attribute that holds one of a material's instanced uniforms. */
export function attributeName(name: string, uniforms: State): string {
  return name === uniformInUv(uniforms) ? 'uv' : declaredName(name);
}

/** Makes a material's attribute declarations agree with `attributeName`. */
export function aliasAttributes(declarations: string, uniforms: State): string {
  const name = uniformInUv(uniforms);
  if (!name) return declarations;
  const declared = declaredName(name);
  return declarations.replace(`attribute vec2 ${declared};`, `\n#define ${declared} uv\n`);
}
