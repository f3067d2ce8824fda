import { BufferGeometry, NormalBlending, Points, ShaderMaterial } from 'three';
import type { PointCloud } from './PointCloud';
import { numberOf, objectOf, type State } from './states';

const VERTEX = `
  attribute vec3 tint;
  attribute vec2 birth;
  uniform float time, total, maxCount, size, lifetime, near, far, halfHeight, colorize;
  varying vec3 vTint;
  varying float vStrength;
  void main() {
    vec4 viewPos = modelViewMatrix * vec4( position, 1.0 );
    float age = time - birth.x;
    float fadeIn = smoothstep( 0.0, 0.25, age );
    float fadeOut = lifetime > 0.0 ? 1.0 - smoothstep( lifetime * 0.6, lifetime, age ) : 1.0;
    float distanceFade = far > near ? 1.0 - smoothstep( near, far, - viewPos.z ) : 1.0;
    float scale = total - birth.y > maxCount ? 0.0 : fadeIn * fadeOut * distanceFade;
    vTint = mix( vec3( 1.0 ), tint, colorize );
    // New points flash, to show where the scan grows.
    vStrength = 1.0 - 0.5 * smoothstep( 0.2, 1.2, age );
    // Points lie on surfaces, so pull them forward to avoid z-fighting.
    gl_Position = projectionMatrix * vec4( viewPos.xyz * ( 1.0 - ( 0.01 + 3.0 * size ) / length( viewPos.xyz ) ), 1.0 );
    // Clamp the size: far points stay visible, and near ones do not hide their surface.
    float radius = size * projectionMatrix[ 1 ][ 1 ] / gl_Position.w;
    gl_PointSize = scale * 2.0 * halfHeight * clamp( radius, 0.005, 0.011 );
    if ( scale <= 0.0 ) gl_Position = vec4( 2.0, 2.0, 2.0, 1.0 );
  }`;

const FRAGMENT = `
  varying vec3 vTint;
  varying float vStrength;
  void main() {
    float edge = length( gl_PointCoord - 0.5 ) * 2.0;
    float dot = 1.0 - smoothstep( 0.7, 1.0, edge );
    vec3 color = mix( vTint, vec3( 1.0 ), 0.25 + 0.5 * ( vStrength - 0.5 ) + 0.3 * smoothstep( 0.45, 0.7, edge ) );
    gl_FragColor = vec4( color, dot * ( 0.35 + 0.65 * vStrength ) );
    if ( gl_FragColor.a < 0.02 ) discard;
  }`;

/** A particle system. It renders the camera's feature points. */
export class Particles {
  readonly points: Points;
  private readonly uniforms = {
    time: { value: 0 },
    total: { value: 0 },
    maxCount: { value: 100 },
    size: { value: 0.01 },
    lifetime: { value: 0 },
    near: { value: 0 },
    far: { value: 0 },
    halfHeight: { value: 1 },
    colorize: { value: 0 },
  };

  constructor(private readonly cloud: PointCloud) {
    const geometry = new BufferGeometry();
    geometry.setAttribute('position', cloud.positions);
    geometry.setAttribute('tint', cloud.colors);
    geometry.setAttribute('birth', cloud.births);
    const material = new ShaderMaterial({
      uniforms: this.uniforms,
      vertexShader: VERTEX,
      fragmentShader: FRAGMENT,
      transparent: true,
      blending: NormalBlending,
      depthWrite: false,
      toneMapped: false,
    });
    this.points = new Points(geometry, material);
    this.points.frustumCulled = false;
    this.points.renderOrder = 1;
  }

  apply(state: State): void {
    const main = objectOf(state.main);
    const distance = objectOf(state.distanceToCameraScale);
    const { uniforms } = this;
    uniforms.maxCount.value = numberOf(main.maxParticles, 100);
    uniforms.size.value = numberOf(main.startSize, 0.01);
    uniforms.lifetime.value = numberOf(objectOf(state.scaleOverLifetime).lifetime, 0);
    uniforms.near.value = numberOf(distance.startDistance, 0);
    uniforms.far.value = numberOf(distance.endDistance, 0);
    uniforms.colorize.value = objectOf(state.emission).colorizePoints === true ? 1 : 0;
    this.points.visible = state.isPlaying === true;
    const { isTinted, isGraded } = objectOf(state.surfaces);
    this.cloud.tint = isGraded === true ? 'graded' : isTinted === true ? 'plain' : 'none';
  }

  /** `halfHeight` is half the canvas height. */
  update(time: number, halfHeight: number): void {
    this.cloud.upload();
    this.uniforms.time.value = time;
    this.uniforms.total.value = this.cloud.total;
    this.uniforms.halfHeight.value = halfHeight;
    this.points.geometry.setDrawRange(0, this.cloud.size);
  }

  dispose(): void {
    this.cloud.tint = 'none';
    (this.points.material as ShaderMaterial).dispose();
  }
}
