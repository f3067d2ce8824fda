import type { WebGLProgramParametersWithUniforms } from 'three';
import { aliasAttributes } from './instanceAttributes';
import { objectOf, type State, stringOf } from './states';

type Shader = Pick<WebGLProgramParametersWithUniforms, 'vertexShader' | 'fragmentShader'>;

/** Strokes use custom shader code; the dot of a very short stroke must match them. */
const BUILT_IN = new Map<string, State>([
  [
    'HermiteSphere',
    {
      WebIncludesFragment: 'uniform vec3 primaryColor;',
      WebEntryPointFragmentColor:
        'diffuseColor.rgb = vec3( 0.0 ); totalEmissiveRadiance = ( 1.7 - normal.z ) * primaryColor;',
    },
  ],
]);

/** Fades distant ground into the horizon of the sky texture, whose colours are sRGB. */
const FOG = {
  includes: 'uniform vec3 ourFogColor; uniform float ourFogDensity;',
  end: `float fogDepth = ourFogDensity * length( vViewPosition );
    gl_FragColor.rgb = mix( ourFogColor, gl_FragColor.rgb, exp( - fogDepth * fogDepth ) );`,
};

/** The ground lies around the place, so the light inside the place must not tint it. The sun brings out its relief. */
const GROUND_LIGHT =
  'outgoingLight = diffuseColor.rgb * ( 0.45 + 0.65 * max( 0.0, dot( normal, directionalLights[ 0 ].direction ) ) );';

export function modifiersOf(definition: State): State | undefined {
  const declared = objectOf(definition.shaderModifiers);
  const own = Object.keys(declared).length ? declared : BUILT_IN.get(stringOf(definition.type));
  return own ?? ('ourFogColor' in objectOf(definition.uniforms) ? {} : undefined);
}

function appendToMain(shader: string, code: string): string {
  const end = shader.lastIndexOf('}');
  return `${shader.slice(0, end)}${code}\n}`;
}

/**
 * Injects a material's shader code into the standard shader. Position code gets the vertex in `transformed` with the
 * instance matrix applied, so that matrix must not be applied again.
 */
export function modifyShader(shader: Shader, definition: State): void {
  const code = (entryPoint: string) => stringOf(modifiersOf(definition)?.[entryPoint]);
  const fogged = 'ourFogColor' in objectOf(definition.uniforms);
  const vertexIncludes = aliasAttributes(code('WebIncludesVertex'), objectOf(definition.instancedUniforms));
  shader.vertexShader = appendToMain(
    shader.vertexShader
      .replace('#include <common>', `#include <common>\n${vertexIncludes}`)
      .replace(
        '#include <morphcolor_vertex>',
        `#include <morphcolor_vertex>\n${code('WebEntryPointVertexColor')}`,
      )
      .replace(
        '#include <project_vertex>',
        `#ifdef USE_INSTANCING
          transformed = ( instanceMatrix * vec4( transformed, 1.0 ) ).xyz;
        #endif
        ${code('WebEntryPointVertexPosition')}
        vec4 mvPosition = modelViewMatrix * vec4( transformed, 1.0 );
        gl_Position = projectionMatrix * mvPosition;`,
      )
      .replace('#include <worldpos_vertex>', 'vec4 worldPosition = modelMatrix * vec4( transformed, 1.0 );'),
    code('WebEntryPointVertexPost'),
  );
  shader.fragmentShader = appendToMain(
    shader.fragmentShader
      .replace(
        '#include <common>',
        `#include <common>\n${fogged ? FOG.includes : ''}\n${code('WebIncludesFragment')}`,
      )
      .replace(
        '#include <emissivemap_fragment>',
        `#include <emissivemap_fragment>\n${code('WebEntryPointFragmentColor')}`,
      )
      .replace('#include <opaque_fragment>', `${definition.type === 'GROUND' ? GROUND_LIGHT : ''}\n$&`),
    `${code('WebEntryPointPostFragment')}\n${fogged ? FOG.end : ''}`,
  );
}
