import { ShaderChunk } from 'three';

/** What the 3D library does: few samples, scattered by noise, which is seen as grain. */
const SCATTERED = /float phi = interleavedGradientNoise[^;]*;[^;]*;/;

/** As soft, and smooth: the samples lie on a grid, and the graphics card blends between the map's own pixels. */
const ON_A_GRID = `
  for ( int i = -1; i <= 1; i ++ ) {
    for ( int j = -1; j <= 1; j ++ ) {
      float weight = float( ( 2 - abs( i ) ) * ( 2 - abs( j ) ) ) / 16.0;
      float light = texture( shadowMap, vec3( shadowCoord.xy + vec2( i, j ) * radius, shadowCoord.z ) );
      shadow -= weight * ( 1.0 - light );
    }
  }`;

// For all shadows, whatever material they fall on.
ShaderChunk.shadowmap_pars_fragment = ShaderChunk.shadowmap_pars_fragment.replace(SCATTERED, ON_A_GRID);
