import { BackSide, ShaderMaterial } from 'three';

/** Renders the slightly enlarged back faces of a mesh as its outline. */
export const OUTLINE = new ShaderMaterial({
  side: BackSide,
  toneMapped: false,
  vertexShader: `
    void main() {
      gl_Position = projectionMatrix * modelViewMatrix * vec4( position, 1.0 );
      // Normals split at a hard edge; adding the direction from the centre closes the gap.
      vec3 outwards = normalize( normal + normalize( position + 1e-5 ) );
      vec2 side = ( projectionMatrix * vec4( normalMatrix * outwards, 0.0 ) ).xy;
      gl_Position.xy += normalize( side + 1e-6 ) * 0.008 * gl_Position.w * vec2( projectionMatrix[ 0 ][ 0 ] / projectionMatrix[ 1 ][ 1 ], 1.0 );
    }`,
  fragmentShader: `
    void main() {
      gl_FragColor = vec4( 1.0, 0.47, 0.65, 1.0 );
    }`,
});
