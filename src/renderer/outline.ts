import { BackSide, ShaderMaterial } from 'three';

/** Drawn over a copy of a mesh: its back, a little larger, stands out as a line around it. */
export const OUTLINE = new ShaderMaterial({
  side: BackSide,
  toneMapped: false,
  vertexShader: `
    void main() {
      gl_Position = projectionMatrix * modelViewMatrix * vec4( position, 1.0 );
      // The normals of a hard edge part there; the way from the middle closes the gap.
      vec3 outwards = normalize( normal + normalize( position + 1e-5 ) );
      vec2 side = ( projectionMatrix * vec4( normalMatrix * outwards, 0.0 ) ).xy;
      gl_Position.xy += normalize( side + 1e-6 ) * 0.008 * gl_Position.w * vec2( projectionMatrix[ 0 ][ 0 ] / projectionMatrix[ 1 ][ 1 ], 1.0 );
    }`,
  fragmentShader: `
    void main() {
      gl_FragColor = vec4( 1.0, 0.47, 0.65, 1.0 );
    }`,
});
