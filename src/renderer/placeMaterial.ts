import {
  FrontSide,
  type IUniform,
  type Matrix4,
  ShaderMaterial,
  type Side,
  type Texture,
  UniformsLib,
  UniformsUtils,
} from 'three';
import { CROP_HALF_EXTENT } from './cropExtent';

const VERTEX = `
  #include <common>
  #include <shadowmap_pars_vertex>
  varying vec2 vUv;
  varying vec3 vPosition;
  void main() {
    vUv = uv;
    vPosition = position;
    #include <begin_vertex>
    #include <project_vertex>
    #include <worldpos_vertex>
    #include <shadowmap_vertex>
  }`;

const FRAGMENT = `
  #include <common>
  #include <packing>
  #include <lights_pars_begin>
  #include <shadowmap_pars_fragment>
  #include <shadowmask_pars_fragment>
  uniform sampler2D map;
  uniform float grayscale;
  varying vec2 vUv;
  varying vec3 vPosition;
  #ifdef CROP
    uniform mat4 toCrop, toParentCrop;
    uniform bool showsCutAway;
    bool isOutside( mat4 toBox ) {
      return any( greaterThan( abs( ( toBox * vec4( vPosition, 1.0 ) ).xyz ), vec3( ${CROP_HALF_EXTENT} ) ) );
    }
  #endif
  void main() {
    vec3 color = texture2D( map, vUv ).rgb;
    // Only upward-facing surfaces receive shadows, not walls or ceilings.
    vec3 faceNormal = normalize( cross( dFdx( vPosition ), dFdy( vPosition ) ) );
    float upward = smoothstep( 0.3, 0.8, faceNormal.y );
    if ( upward > 0.0 ) color *= mix( 1.0, getShadowMask(), upward );
    #ifdef CROP
      bool isCutAway = isOutside( toCrop );
      if ( isOutside( toParentCrop ) || ( isCutAway && ! showsCutAway ) ) discard;
      if ( isCutAway ) color = mix( color, vec3( luminance( color ) ), 0.7 ) * 0.16;
    #endif
    color = mix( color, vec3( luminance( color ) ), grayscale );
    gl_FragColor = vec4( color, 1.0 );
    #include <colorspace_fragment>
  }`;

/** From 0, the original colours, to 1. Shared by all place materials. */
export const grayscale: IUniform<number> = { value: 0 };

/** The matrices map the world into the unit cube of a crop. A zero matrix cuts nothing away. */
export interface CropUniforms {
  toCrop: IUniform<Matrix4>;
  toParentCrop: IUniform<Matrix4>;
  /** Dims what `toCrop` cuts away instead of hiding it. */
  showsCutAway: IUniform<boolean>;
}

/** A place's material: lighting is baked into the texture, so only shadows of placed objects are added. */
export function placeMaterial(map: Texture, side: Side = FrontSide, crop?: CropUniforms): ShaderMaterial {
  const material = new ShaderMaterial({
    uniforms: { ...UniformsUtils.clone(UniformsLib.lights), map: { value: map } },
    vertexShader: VERTEX,
    fragmentShader: FRAGMENT,
    defines: crop ? { CROP: '' } : {},
    side,
    lights: true,
    toneMapped: false,
  });
  Object.assign(material.uniforms, { grayscale }, crop);
  return material;
}
