import { AssetLib, type MaterialDef } from '#/runtime';
import { defaultHermiteSphereUniforms, defaultHermiteSplineUniforms } from './hermiteUniforms';
import { PaintConstants } from './PaintConstants';

const VERTEX_INCLUDES = `
  uniform float thickness;
  attribute vec3 instanceP0, instanceP1, instanceF0, instanceF1;
  attribute vec3 instanceU0, instanceU1, instanceUu0, instanceUu1;
  attribute vec3 instanceThick;
  attribute vec2 instanceMidThickProgress;

  float quarterCircle( float v ) {
    float rest = 1.0 - v;
    return rest > 0.99 ? 0.0 : sqrt( 1.0 - rest * rest );
  }

  float thicknessAt( float t ) {
    vec2 mid = instanceMidThickProgress;
    if ( t <= mid.x ) return mix( instanceThick.x, instanceThick.y, t / max( mid.x, 1e-5 ) );
    if ( t >= mid.y ) return mix( instanceThick.y, instanceThick.z, ( t - mid.y ) / max( 1.0 - mid.y, 1e-5 ) );
    return 1.0;
  }

  // A tangent vanishes where the pointer rests, a cross product where it moves along its own ray.
  vec3 normalizeOr( vec3 v, vec3 fallback ) {
    return dot( v, v ) > 1e-16 ? normalize( v ) : fallback;
  }`;

/** Bends the straight tube model, whose x runs from 0 to 1, along the instance's Hermite segment. */
const VERTEX_POSITION = `
  vec3 tube = transformed - instanceP1;
  float t = clamp( tube.x, 0.0, 1.0 ), t2 = t * t, t3 = t2 * t;
  vec4 basis = vec4( 2.0 * t3 - 3.0 * t2 + 1.0, t3 - 2.0 * t2 + t, 3.0 * t2 - 2.0 * t3, t3 - t2 );
  vec3 center = instanceP0 * basis.x + instanceF0 * basis.y + instanceP1 * basis.z + instanceF1 * basis.w;
  vec3 tubeUp = instanceU0 * basis.x + instanceUu0 * basis.y + instanceU1 * basis.z + instanceUu1 * basis.w;
  vec3 tubeForward = normalizeOr(
    ( instanceP0 - instanceP1 ) * 6.0 * ( t2 - t ) + instanceF0 * ( 1.0 - 4.0 * t + 3.0 * t2 )
      + instanceF1 * ( 3.0 * t2 - 2.0 * t ),
    vec3( 0.0, 0.0, 1.0 ) );
  vec3 tubeRight = normalizeOr( cross( tubeUp, tubeForward ), vec3( 1.0, 0.0, 0.0 ) );
  tubeUp = normalizeOr( cross( tubeRight, tubeForward ), vec3( 0.0, 1.0, 0.0 ) );
  vec3 outward = tubeUp * tube.y + tubeRight * tube.z;
  transformed = center + outward * quarterCircle( thicknessAt( t ) ) * thickness;
  vNormal = normalizeOr( normalMatrix * outward, vec3( 0.0, 0.0, 1.0 ) );`;

const HermiteSpline: MaterialDef = {
  type: 'HermiteSpline',
  uniforms: { thickness: 'float', primaryColor: 'vec3', edgeColor: 'vec3' },
  instancedUniforms: {
    p0: 'vec3',
    p1: 'vec3',
    f0: 'vec3',
    f1: 'vec3',
    thick: 'vec3',
    midThickProgress: 'vec2',
    u0: 'vec3',
    u1: 'vec3',
    uu0: 'vec3',
    uu1: 'vec3',
  },
  ...defaultHermiteSplineUniforms,
  thickness: PaintConstants.THICKNESS,
  shaderModifiers: {
    WebIncludesVertex: VERTEX_INCLUDES,
    WebEntryPointVertexPosition: VERTEX_POSITION,
    WebIncludesFragment: 'uniform vec3 primaryColor; uniform vec3 edgeColor;',
    // The normal is in view space, so its z is the dot product with the viewing axis.
    WebEntryPointFragmentColor: `
      diffuseColor.rgb = vec3( 0.0 );
      totalEmissiveRadiance = ( 1.7 - normal.z ) * primaryColor;`,
  },
};

const HermiteSphere: MaterialDef = {
  type: 'HermiteSphere',
  uniforms: { primaryColor: 'vec3', edgeColor: 'vec3', p0: 'vec3', up: 'vec3', right: 'vec3' },
  ...defaultHermiteSphereUniforms,
};

/** The materials of painted tubes and dots. */
export const PaintAssetLib = new AssetLib({ materials: { HermiteSpline, HermiteSphere } });
