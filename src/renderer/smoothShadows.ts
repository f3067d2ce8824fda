import { ShaderChunk } from 'three';

/** three.js takes a few noise-scattered samples, which looks grainy. */
const SCATTERED = /float phi = interleavedGradientNoise[^;]*;[^;]*;/;

/** Equally soft without grain: samples on a grid, with hardware filtering. */
const ON_A_GRID = `
  for ( int i = -1; i <= 1; i ++ ) {
    for ( int j = -1; j <= 1; j ++ ) {
      float weight = float( ( 2 - abs( i ) ) * ( 2 - abs( j ) ) ) / 16.0;
      float light = texture( shadowMap, vec3( shadowCoord.xy + vec2( i, j ) * radius, shadowCoord.z ) );
      shadow -= weight * ( 1.0 - light );
    }
  }`;

// Applies to all materials.
ShaderChunk.shadowmap_pars_fragment = ShaderChunk.shadowmap_pars_fragment.replace(SCATTERED, ON_A_GRID);
