/** A tube that is bent along one stroke segment per instance. */
export const STROKE_MATERIAL = {
  type: 'DemoStroke',
  uniforms: { thickness: 'float', primaryColor: 'vec3' },
  instancedUniforms: { p0: 'vec3', p1: 'vec3', f0: 'vec3', f1: 'vec3', thick: 'vec2' },
  doubleSided: true,
  roughness: 1,
  metalness: 0,
  thickness: 0.02,
  shaderModifiers: {
    WebIncludesVertex: `
      uniform float thickness;
      attribute vec3 instanceP0, instanceP1, instanceF0, instanceF1;
      attribute vec2 instanceThick;`,
    WebEntryPointVertexPosition: `
      vec3 m = transformed - instanceP1;
      float t = m.x, tt = t * t, ttt = tt * t;
      vec3 center = instanceP0 * ( 2.0 * ttt - 3.0 * tt + 1.0 ) + instanceF0 * ( ttt - 2.0 * tt + t )
        + instanceP1 * ( 3.0 * tt - 2.0 * ttt ) + instanceF1 * ( ttt - tt );
      vec3 ahead = normalize( ( instanceP0 - instanceP1 ) * ( 6.0 * tt - 6.0 * t )
        + instanceF0 * ( 3.0 * tt - 4.0 * t + 1.0 ) + instanceF1 * ( 3.0 * tt - 2.0 * t ) );
      vec3 side = normalize( cross( vec3( 0.0, 1.0, 0.01 ), ahead ) );
      vec3 above = cross( ahead, side );
      float end = mix( instanceThick.x, instanceThick.y, t );
      vec3 out3 = above * m.y + side * m.z;
      transformed = center + out3 * thickness * sqrt( 1.0 - ( 1.0 - end ) * ( 1.0 - end ) );
      vNormal = normalize( normalMatrix * out3 );`,
    WebIncludesFragment: 'uniform vec3 primaryColor;',
    WebEntryPointFragmentColor: `
      diffuseColor.rgb = vec3( 0.0 );
      totalEmissiveRadiance = ( 0.35 + 0.75 * abs( normal.z ) ) * primaryColor;`,
  },
};
