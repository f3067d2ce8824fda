/*
 * Draws two layers over the place: a black quad that fills the view and darkens the camera image,
 * and a tint on the image's mesh that looks up its strength in the coverage grid. Both materials
 * share one uniforms object, so a value set in `update` reaches both shaders. `setGeometry`
 * supplies the mesh, `darkness` is only a target, and each call of `update` moves the shown value
 * towards it and uploads changed coverage levels.
 */
import {
  BufferGeometry,
  CustomBlending,
  Data3DTexture,
  DoubleSide,
  Group,
  LinearFilter,
  Mesh,
  OneFactor,
  PlaneGeometry,
  RedFormat,
  ShaderMaterial,
  Vector3,
  ZeroFactor,
} from 'three';
import { PLACE_RENDER_ORDER } from '#/renderer/loadPlaceMesh';
import type { CoverageTint } from '#/renderer/PointCloud';
import { CELL_SIZE, type Coverage, GRID } from './Coverage';

const UPLOAD_INTERVAL_MS = 200;
const FADE_SECONDS = 0.25;

/**
 * `vCell` runs from 0 to 1 across the grid: its x extent is 80 * 0.4 = 32 m, so a vertex 8 m from
 * the minimum corner gets 0.25. The raw `position` is compared with `origin`, so the geometry has
 * to be in the coordinates of the grid.
 */
const TINT_VERTEX = `
  uniform vec3 origin, extent;
  varying vec3 vCell;
  void main() {
    vCell = ( position - origin ) / extent;
    #include <begin_vertex>
    #include <project_vertex>
  }`;

/**
 * Fragments outside the grid are discarded because the texture would repeat its edge levels there.
 * Bytes are read as 0 to 1: a cell hit once holds 64, about 0.25, which is below 0.3 and so still
 * entirely the first colour when graded.
 */
const TINT_FRAGMENT = `
  uniform sampler3D levels;
  uniform bool isGraded;
  varying vec3 vCell;
  void main() {
    if ( any( greaterThan( abs( vCell - 0.5 ), vec3( 0.5 ) ) ) ) discard;
    float level = texture( levels, vCell ).r;
    if ( level < 0.02 ) discard;
    vec3 color = vec3( 0.545, 0.369, 0.957 );
    if ( isGraded ) color = mix( vec3( 1.0, 0.47, 0.65 ), color, smoothstep( 0.3, 0.9, level ) );
    gl_FragColor = vec4( color, 0.16 * smoothstep( 0.0, 0.8, level ) );
  }`;

/**
 * The 2 by 2 plane already spans clip space from -1 to 1, so no camera matrix is applied.
 */
const DARKNESS_VERTEX = 'void main() { gl_Position = vec4( position.xy, 0.0, 1.0 ); }';
const DARKNESS_FRAGMENT = `
  uniform float darkness;
  void main() { gl_FragColor = vec4( 0.0, 0.0, 0.0, darkness ); }`;

const NO_GEOMETRY = new BufferGeometry();

/** Blends into the place. Transparent materials would be rendered after placed objects. */
const OVERLAY = {
  blending: CustomBlending,
  blendSrcAlpha: ZeroFactor,
  blendDstAlpha: OneFactor,
  depthWrite: false,
  toneMapped: false,
} as const;

/** Darkens the simulated camera image, and tints the surfaces that a recording has covered. */
export class CameraOverlay {
  readonly group = new Group();
  /** From 0, the original image, to 1, black. */
  darkness = 0;
  private readonly levels: Data3DTexture;
  private readonly uniforms;
  private readonly tint: Mesh<BufferGeometry, ShaderMaterial>;
  private readonly shade: Mesh<PlaneGeometry, ShaderMaterial>;
  /**
   * Versions count up from 0, so -1 makes the first upload due.
   */
  private uploadedVersion = -1;
  private updatedAt = 0;
  private uploadedAt = 0;

  constructor(private readonly coverage: Coverage) {
    // The texture wraps the coverage's own array, whose cells run along x first, then y, then z,
    // as a 3D texture expects.
    this.levels = new Data3DTexture(coverage.levels, GRID.x, GRID.y, GRID.z);
    Object.assign(this.levels, { format: RedFormat, minFilter: LinearFilter, magFilter: LinearFilter });
    this.uniforms = {
      darkness: { value: 0 },
      isGraded: { value: false },
      levels: { value: this.levels },
      origin: { value: coverage.origin },
      extent: { value: new Vector3().copy(GRID).multiplyScalar(CELL_SIZE) },
    };
    const { uniforms } = this;
    this.shade = new Mesh(
      new PlaneGeometry(2, 2),
      new ShaderMaterial({
        uniforms,
        vertexShader: DARKNESS_VERTEX,
        fragmentShader: DARKNESS_FRAGMENT,
        depthTest: false,
        ...OVERLAY,
      }),
    );
    // The shader ignores where the quad is in the world, but culling would not, and would drop it
    // when the camera looks elsewhere.
    this.shade.frustumCulled = false;
    // Above the tint's +0.2, so the tint is darkened along with the image.
    this.shade.renderOrder = PLACE_RENDER_ORDER + 0.4;
    this.tint = new Mesh(
      undefined,
      new ShaderMaterial({
        uniforms,
        vertexShader: TINT_VERTEX,
        fragmentShader: TINT_FRAGMENT,
        side: DoubleSide,
        polygonOffset: true,
        polygonOffsetFactor: -1,
        polygonOffsetUnits: -1,
        ...OVERLAY,
      }),
    );
    this.tint.renderOrder = PLACE_RENDER_ORDER + 0.2;
    this.group.add(this.shade, this.tint);
  }

  /** The mesh of the simulated camera image; undefined hides the overlay. */
  setGeometry(geometry: BufferGeometry | undefined): void {
    this.group.visible = geometry !== undefined;
    this.tint.geometry = geometry ?? NO_GEOMETRY;
  }

  /** `time` in milliseconds. Returns whether the frame has changed. */
  update(time: number, tint: CoverageTint): boolean {
    const { darkness, isGraded } = this.uniforms;
    const delta = (time - this.updatedAt) / 1000;
    const before = darkness.value;
    // A frame of 50 ms may change the darkness by 0.05 / 0.25 = 0.2. After a long pause the cap of
    // 1 allows the whole range at once.
    const step = Math.min(1, delta / FADE_SECONDS);
    darkness.value += Math.min(step, Math.max(-step, this.darkness - before));
    this.updatedAt = time;
    this.shade.visible = darkness.value > 0;
    this.tint.visible = tint !== 'none';
    isGraded.value = tint === 'graded';
    if (
      this.tint.visible &&
      this.uploadedVersion !== this.coverage.version &&
      time - this.uploadedAt > UPLOAD_INTERVAL_MS
    ) {
      // Noted only on upload, so a change within the 200 ms or while the tint is hidden stays
      // pending for a later call.
      this.uploadedVersion = this.coverage.version;
      this.uploadedAt = time;
      this.levels.needsUpdate = true;
    }
    return darkness.value !== before;
  }
}
